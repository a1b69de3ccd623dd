import * as annotationElement from './annotationElement';
import * as commandBuilding from './commandBuilding';
import * as commandReading from './commandReading';
import * as commentMaps from './commentMaps';
import * as pageNumbering from './pageNumbering';
import * as stamps from './stamps';
import { domParser } from './xmlDocument';

/**
 * Everything that is ever asked of an annotation command or done to one. Text in gives new text, documents and elements
 * are changed in place, and bad input shows in the result, not as an exception.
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
