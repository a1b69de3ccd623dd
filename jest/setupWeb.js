/**
 * Gives test environments that lack them Node's text encoder and decoder.
 */
const { TextDecoder, TextEncoder } = require('node:util');

global.TextEncoder ??= TextEncoder;
global.TextDecoder ??= TextDecoder;
