import { parseXml, type XmlDocument } from './xmlDocument';

const rootStart = '<xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">';
const declaration = '<?xml version="1.0" encoding="UTF-8"?>';

// Don't put anything inside the empty elements: even a space counts as content.
export const DELETE_XFDF_TEMPLATE = `${declaration}${rootStart}<add/><modify/><delete/><pdf-info xmlns="urn:tavix:pdf-info" import-version="4" version="2"/></xfdf>`;
export const EXPORT_XFDF_TEMPLATE = `${declaration}${rootStart}<fields/><add/><modify/><delete/></xfdf>`;

export const parseTemplate = (template: string) => parseXml(template) as XmlDocument;
