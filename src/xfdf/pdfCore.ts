import * as annotationElement from './annotationElement';
import * as commandBuilding from './commandBuilding';
import * as commandReading from './commandReading';
import * as commentMaps from './commentMaps';
import * as pageNumbering from './pageNumbering';
import * as stamps from './stamps';
import { domParser } from './xmlDocument';

/**
 * All functions that read or change annotation commands. Those for text return new text; those for documents and
 * elements modify them. Invalid XML leads to an empty result, not to an exception.
 */
export const PDFCore = {
  domParser,
  ...annotationElement,
  ...commandReading,
  ...commandBuilding,
  ...stamps,
  ...commentMaps,
  ...pageNumbering,
};
