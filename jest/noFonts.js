/** The engine can bring fonts along; the viewer page's build leaves them out in the same way. */
module.exports = { fonts: [] };
