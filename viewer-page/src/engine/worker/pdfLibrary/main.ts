/*
 * Publishes pdf-lib as a global, from which `unpacked.js` exports it.
 */
import * as library from '@cantoo/pdf-lib';

Object.assign(globalThis, { pdfLibrary: library });
