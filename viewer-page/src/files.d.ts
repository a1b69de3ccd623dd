/**
 * Lets stylesheets, SVG images and fonts be imported as strings, which the bundler has to supply.
 */
declare module '*.css' {
  const text: string;
  export default text;
}
declare module '*.svg' {
  const text: string;
  export default text;
}
declare module '*.ttf' {
  const base64: string;
  export default base64;
}
declare module '*.woff2' {
  const base64: string;
  export default base64;
}
