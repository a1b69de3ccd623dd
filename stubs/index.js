/** Stands in for packages that others ask for and nothing here uses. The PDF engine reads the lists of its fonts, 150 MB of them. */
exports.fonts = [];
