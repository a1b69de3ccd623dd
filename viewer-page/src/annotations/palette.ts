/** The colours that users can choose. Tools start with one of them. */
export const palette = {
  Crimson: '#F2385A',
  Red: '#F94857',
  Orange: '#FF8A3D',
  Yellow: '#FFD84D',
  Green: '#8ACC49',
  Teal: '#1DA38E',
  Blue: '#4692FC',
  Violet: '#6D6DFF',
  Pink: '#F178B6',
  Brown: '#8B5E3C',
  Grey: '#618198',
  'Dark blue': '#102D42',
  Black: '#000000',
  White: '#FFFFFF',
};
