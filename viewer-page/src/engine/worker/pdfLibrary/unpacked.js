// The build uses this file instead of the pdf-lib package.
module.exports = globalThis.pdfLibrary;
