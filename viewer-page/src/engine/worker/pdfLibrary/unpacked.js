// The build puts this in the place of the package.
module.exports = globalThis.pdfLibrary;
