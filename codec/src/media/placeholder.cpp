// Stands in until the library has its first source.
