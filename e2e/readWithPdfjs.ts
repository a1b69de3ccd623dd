import { join } from 'node:path';

interface PageSeenByOthers {
  /** The text of the page itself, then of each annotation that shows any. Characters that are cut off are missing. */
  texts: string[];
  /** The page with its annotations, at twice its size in points. */
  png: Buffer;
  /** Returns red, green and blue. Coordinates are in points from the upper left corner. */
  colorAt(x: number, y: number): number[];
}

type Box = [left: number, bottom: number, right: number, top: number];

interface GraphicsState {
  matrix: DOMMatrix;
  /** Each returns true for the points in one clipping area. */
  clips: ((point: DOMPointInit) => boolean)[];
  fontSize: number;
  charSpacing: number;
  wordSpacing: number;
  /** In percent. */
  horizontalScale: number;
  leading: number;
  rise: number;
  renderingMode: number;
}

const INVISIBLE = 3;

/**
 * Collects the visible text while it follows the operators that draw a page. Each has a method of the same name, if it
 * matters to text. The text content that pdf.js itself offers includes what is clipped away.
 */
class VisibleText {
  readonly texts = [''];
  private state: GraphicsState = {
    matrix: new DOMMatrix(),
    clips: [],
    fontSize: 0,
    charSpacing: 0,
    wordSpacing: 0,
    horizontalScale: 100,
    leading: 0,
    rise: 0,
    renderingMode: 0,
  };
  private readonly initialState: GraphicsState;
  private saved: GraphicsState[] = [];
  private line = new DOMMatrix();
  private x = 0;
  private end: DOMPointInit = {};
  private isClipPending = false;

  constructor(visibleArea: Box) {
    this.clipTo(visibleArea);
    this.initialState = this.state;
  }

  save = () => this.saved.push(this.state);
  restore = () => this.change(this.saved.pop() ?? {});
  transform = (...matrix: number[]) => this.change({ matrix: this.state.matrix.multiply(new DOMMatrix(matrix)) });

  clip = () => {
    this.isClipPending = true;
  };
  eoClip = this.clip;
  constructPath = (_operator: number, _path: unknown, bounds: Box | null) => {
    if (this.isClipPending && bounds) this.clipTo(bounds);
    this.isClipPending = false;
  };

  paintFormXObjectBegin = (matrix: number[] | null, box: Box | null) => {
    this.save();
    if (matrix) this.transform(...matrix);
    if (box) this.clipTo(box);
  };
  paintFormXObjectEnd = this.restore;
  /** The form XObject that follows has the same matrix, but no box. */
  beginGroup = ({ matrix, bbox }: { matrix: number[] | null; bbox: Box }) => {
    this.save();
    this.clipTo(bbox, matrix ? this.state.matrix.multiply(new DOMMatrix(matrix)) : undefined);
  };
  endGroup = this.restore;
  beginAnnotation = (_id: string, rect: Box, toRect: number[], matrix: number[]) => {
    // The page may have changed the state without saving it.
    this.state = this.initialState;
    this.saved = [];
    this.clipTo(rect);
    this.transform(...toRect);
    this.transform(...matrix);
    this.texts.push('');
  };

  setFont = (_name: string, fontSize: number) => this.change({ fontSize });
  setCharSpacing = (charSpacing: number) => this.change({ charSpacing });
  setWordSpacing = (wordSpacing: number) => this.change({ wordSpacing });
  setHScale = (horizontalScale: number) => this.change({ horizontalScale });
  setLeading = (leading: number) => this.change({ leading });
  setTextRise = (rise: number) => this.change({ rise });
  setTextRenderingMode = (renderingMode: number) => this.change({ renderingMode });

  beginText = () => this.setTextMatrix([1, 0, 0, 1, 0, 0]);
  setTextMatrix = (matrix: Iterable<number>) => {
    this.line = new DOMMatrix([...matrix]);
    this.x = 0;
  };
  moveText = (x: number, y: number) => {
    this.line = this.line.translate(x, y);
    this.x = 0;
  };
  setLeadingMoveText = (x: number, y: number) => {
    this.setLeading(-y);
    this.moveText(x, y);
  };
  nextLine = () => this.moveText(0, -this.state.leading);

  /** Numbers adjust the position, in thousandths of the font size. */
  showText = (glyphs: (number | { unicode: string; width: number; isSpace: boolean })[]) => {
    const { fontSize, charSpacing, wordSpacing, horizontalScale } = this.state;
    for (const glyph of glyphs) {
      const width = ((typeof glyph === 'number' ? -glyph : glyph.width) / 1000) * fontSize;
      const spacing = typeof glyph === 'number' ? 0 : charSpacing + (glyph.isSpace ? wordSpacing : 0);
      if (typeof glyph !== 'number') this.showCharacter(glyph.unicode, width);
      this.x += ((width + spacing) * horizontalScale) / 100;
    }
  };

  private showCharacter(character: string, width: number) {
    const { matrix, clips, fontSize, horizontalScale, rise, renderingMode } = this.state;
    const space = matrix
      .multiply(this.line)
      .translate(this.x, rise)
      .scale(horizontalScale / 100, 1);
    // Legible even without its outermost parts.
    const essentials = [
      { x: width * 0.2, y: fontSize * 0.1 },
      { x: width * 0.8, y: fontSize * 0.5 },
    ].map((point) => space.transformPoint(point));
    if (renderingMode === INVISIBLE || !clips.every((isInside) => essentials.every(isInside))) return;

    const { x = 0, y = 0 } = space.inverse().transformPoint(this.end);
    const isNewWord = Math.hypot(x, y) > fontSize * 0.2;
    this.texts.push(`${this.texts.pop()}${isNewWord ? ' ' : ''}${character}`);
    this.end = space.transformPoint({ x: width + this.state.charSpacing, y: 0 });
  }

  private change(changes: Partial<GraphicsState>) {
    this.state = { ...this.state, ...changes };
  }

  private clipTo([left, bottom, right, top]: Box, space = this.state.matrix) {
    const inverse = space.inverse();
    const isInside = (point: DOMPointInit) => {
      const { x, y } = inverse.transformPoint(point);
      return x >= left && x <= right && y >= bottom && y <= top;
    };
    this.change({ clips: [...this.state.clips, isInside] });
  }
}

/** In Node, pdf.js draws on a canvas that can also write files. */
interface CanvasFactory {
  create(
    width: number,
    height: number,
  ): {
    canvas: HTMLCanvasElement & { toBuffer(mimeType: 'image/png'): Buffer };
    context: CanvasRenderingContext2D;
  };
}

/** Opens a PDF as people without the app see it: with pdf.js instead of PDFium. Returns its pages. */
export async function readWithPdfjs(file: Uint8Array): Promise<PageSeenByOthers[]> {
  // Also defines `DOMMatrix`.
  const { getDocument, OPS } = await import('pdfjs-dist/legacy/build/pdf.mjs');
  const folder = join(__dirname, '../node_modules/pdfjs-dist');
  const loading = getDocument({
    // A copy, because pdf.js takes the buffer away.
    data: new Uint8Array(file),
    standardFontDataUrl: `${folder}/standard_fonts/`,
    cMapUrl: `${folder}/cmaps/`,
    wasmUrl: `${folder}/wasm/`,
    verbosity: 0,
  });
  const document = await loading.promise;
  const names = Object.fromEntries(Object.entries(OPS).map(([name, value]) => [value, name]));
  const pages: PageSeenByOthers[] = [];
  for (let number = 1; number <= document.numPages; number += 1) {
    const page = await document.getPage(number);
    const { fnArray, argsArray } = await page.getOperatorList();
    const text = new VisibleText(page.view as Box);
    const methods = text as unknown as Record<string, ((...given: unknown[]) => void) | undefined>;
    for (const [index, operator] of fnArray.entries()) methods[names[operator]]?.(...(argsArray[index] ?? []));

    const viewport = page.getViewport({ scale: 2 });
    const { canvas, context } = (document.canvasFactory as CanvasFactory).create(viewport.width, viewport.height);
    await page.render({ canvas, canvasContext: context, viewport }).promise;
    pages.push({
      texts: text.texts.map((each) => each.replace(/\s+/g, ' ').trim()).filter(Boolean),
      png: canvas.toBuffer('image/png'),
      colorAt: (x, y) => [...context.getImageData(2 * x, 2 * y, 1, 1).data].slice(0, 3),
    });
  }
  await loading.destroy();
  return pages;
}
