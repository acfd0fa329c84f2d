#pragma once

/// Files that the editor knows by their names, as patterns separated by blanks.
namespace MediaSuffixes {

constexpr char kVideo[] =
    "*.m4v *.avi *.mts *.ts *.m2ts *.m2t *.tp *.trp *.mp4 *.mpg *.mpeg *.3gp *.3g2 *.wmv *.asf "
    "*.rm *.rmvb *.dat *.mov *.flv *.f4v *.mkv *.dv *.dvr-ms *.h.264 *.nsv *.vob *.webm *.ogv ";
constexpr char kAudio[] =
    "*.aa *.aax *.mp3 *.m4a *.aac *.ac3 *.ogg *.aiff *.ape *.flac *.wav *.wma *.m4b *.m4p *.m4r "
    "*.mka *.au ";
constexpr char kPicture[] = "*.png *.jpg *.jpeg *.bmp *.gif";

constexpr char kSubtitle[] = "*.srt *.ass";

}  // namespace MediaSuffixes
