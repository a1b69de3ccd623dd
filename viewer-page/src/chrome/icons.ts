/*
 * Gives the SVG files of the Phosphor icon set the names that the components use. Most names tell
 * the purpose and not the picture, so one picture can serve several: `arrowClockwise` is both
 * `redo` and `rotate`, `check` is also `tick`, `x` is `close` and `cross`, and `chatText` is
 * `comment` and `note`. To change the picture for one purpose, point its name to another import
 * and leave the others alone. Similar imports are easily mixed up, as `sync` uses
 * `arrowsClockwise` with two arrows.
 */
import caretDownBold from '@phosphor-icons/core/assets/bold/caret-down-bold.svg';
import dotsThreeVerticalBold from '@phosphor-icons/core/assets/bold/dots-three-vertical-bold.svg';
import bookmarkSimpleFill from '@phosphor-icons/core/assets/fill/bookmark-simple-fill.svg';
import arrowClockwise from '@phosphor-icons/core/assets/regular/arrow-clockwise.svg';
import arrowCounterClockwise from '@phosphor-icons/core/assets/regular/arrow-counter-clockwise.svg';
import arrowLeft from '@phosphor-icons/core/assets/regular/arrow-left.svg';
import arrowUpRight from '@phosphor-icons/core/assets/regular/arrow-up-right.svg';
import arrowsClockwise from '@phosphor-icons/core/assets/regular/arrows-clockwise.svg';
import bookmarkSimple from '@phosphor-icons/core/assets/regular/bookmark-simple.svg';
import calendarBlank from '@phosphor-icons/core/assets/regular/calendar-blank.svg';
import camera from '@phosphor-icons/core/assets/regular/camera.svg';
import caretLeft from '@phosphor-icons/core/assets/regular/caret-left.svg';
import caretRight from '@phosphor-icons/core/assets/regular/caret-right.svg';
import caretUp from '@phosphor-icons/core/assets/regular/caret-up.svg';
import chatCircleText from '@phosphor-icons/core/assets/regular/chat-circle-text.svg';
import chatText from '@phosphor-icons/core/assets/regular/chat-text.svg';
import check from '@phosphor-icons/core/assets/regular/check.svg';
import circle from '@phosphor-icons/core/assets/regular/circle.svg';
import cloud from '@phosphor-icons/core/assets/regular/cloud.svg';
import copy from '@phosphor-icons/core/assets/regular/copy.svg';
import cursor from '@phosphor-icons/core/assets/regular/cursor.svg';
import eraser from '@phosphor-icons/core/assets/regular/eraser.svg';
import eye from '@phosphor-icons/core/assets/regular/eye.svg';
import file from '@phosphor-icons/core/assets/regular/file.svg';
import filePdf from '@phosphor-icons/core/assets/regular/file-pdf.svg';
import highlighter from '@phosphor-icons/core/assets/regular/highlighter.svg';
import imageSquare from '@phosphor-icons/core/assets/regular/image-square.svg';
import info from '@phosphor-icons/core/assets/regular/info.svg';
import lineSegment from '@phosphor-icons/core/assets/regular/line-segment.svg';
import lineSegments from '@phosphor-icons/core/assets/regular/line-segments.svg';
import listBullets from '@phosphor-icons/core/assets/regular/list-bullets.svg';
import magnifyingGlass from '@phosphor-icons/core/assets/regular/magnifying-glass.svg';
import notepad from '@phosphor-icons/core/assets/regular/notepad.svg';
import palette from '@phosphor-icons/core/assets/regular/palette.svg';
import pencilLine from '@phosphor-icons/core/assets/regular/pencil-line.svg';
import pencilSimple from '@phosphor-icons/core/assets/regular/pencil-simple.svg';
import plus from '@phosphor-icons/core/assets/regular/plus.svg';
import polygon from '@phosphor-icons/core/assets/regular/polygon.svg';
import rectangle from '@phosphor-icons/core/assets/regular/rectangle.svg';
import scribble from '@phosphor-icons/core/assets/regular/scribble.svg';
import scribbleLoop from '@phosphor-icons/core/assets/regular/scribble-loop.svg';
import selectionBackground from '@phosphor-icons/core/assets/regular/selection-background.svg';
import shareNetwork from '@phosphor-icons/core/assets/regular/share-network.svg';
import signature from '@phosphor-icons/core/assets/regular/signature.svg';
import square from '@phosphor-icons/core/assets/regular/square.svg';
import squaresFour from '@phosphor-icons/core/assets/regular/squares-four.svg';
import stamp from '@phosphor-icons/core/assets/regular/stamp.svg';
import textAa from '@phosphor-icons/core/assets/regular/text-aa.svg';
import textStrikethrough from '@phosphor-icons/core/assets/regular/text-strikethrough.svg';
import textT from '@phosphor-icons/core/assets/regular/text-t.svg';
import textUnderline from '@phosphor-icons/core/assets/regular/text-underline.svg';
import trash from '@phosphor-icons/core/assets/regular/trash.svg';
import waveSine from '@phosphor-icons/core/assets/regular/wave-sine.svg';
import x from '@phosphor-icons/core/assets/regular/x.svg';

/** The same icons as in the app's icon font. */
export const icons = {
  'arrow-left': arrowLeft,
  'caret-left': caretLeft,
  'caret-down': caretDownBold,
  comment: chatText,
  notes: notepad,
  share: shareNetwork,
  more: dotsThreeVerticalBold,
  undo: arrowCounterClockwise,
  redo: arrowClockwise,
  info,
  search: magnifyingGlass,
  bookmark: bookmarkSimple,
  bookmarked: bookmarkSimpleFill,
  outline: listBullets,
  thumbnails: squaresFour,
  close: x,
  check,
  'caret-up': caretUp,
  'caret-right': caretRight,
  trash,
  rotate: arrowClockwise,
  plus,
  camera,
  image: imageSquare,
  file,
  'file-pdf': filePdf,
  note: chatText,
  palette,
  copy,
  sync: arrowsClockwise,
  eraser,
  highlight: highlighter,
  underline: textUnderline,
  squiggly: waveSine,
  strikeout: textStrikethrough,
  freetext: textT,
  ink: scribble,
  stamp,
  sticky: chatCircleText,
  square,
  circle,
  line: lineSegment,
  arrow: arrowUpRight,
  polyline: lineSegments,
  polygon,
  cloud,
  signature,
  date: calendarBlank,
  tick: check,
  cross: x,
  'redact-text': textAa,
  'redact-area': selectionBackground,
  view: eye,
  annotate: pencilSimple,
  draw: scribbleLoop,
  sign: signature,
  redact: rectangle,
  edit: pencilLine,
  cursor,
};

/**
 * Derived from the keys above, so a new icon needs only an import and an entry there. The compiler
 * then accepts its name wherever an `IconName` is expected and rejects others: `'caret-down'` is
 * valid, `'caretDown'` isn't. Removing or renaming a key shows up as an error at each typed use.
 * This works because `icons` has no type annotation. Declared as a `Record<string, …>`, it would
 * accept any string as a name.
 */
export type IconName = keyof typeof icons;
