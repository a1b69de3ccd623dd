/** The header bar: workspace title and buttons, or the multi-select bar. */
export const HEADER_HEIGHT = 52;
export const DOCUMENT_FILTER_HEIGHT = 36;
export const MARGIN_TOP_DOCUMENT_FILTER_HEIGHT = 8;
