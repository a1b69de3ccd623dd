const TAGS = ['script', 'form', 'style', 'svg', 'marquee'];

/** These only match if another character follows that ends the word. */
const ENDED_TAGS = [
  'link',
  'object',
  'embed',
  'applet',
  'param',
  'iframe',
  'frame',
  'base',
  'body',
  'meta',
  'img',
  'image',
  'imge',
  'imag',
  'video',
  'audio',
  'bindings',
  'set',
  'isindex',
  'animate',
];

/** Case-sensitive. The misspelt names match those that the service checks. */
const EVENTS = `
  abort activate adapteradded addtrack afterprint afterscriptexecute afterupdate alerting animationend
  animationiteration animationstart antennastatechange AppCommand audioend audioprocess audiostart befordeactivate
  beforeactivate beforecopy beforecut beforeeditfocus beforepaste beforeprint beforescriptexecute beforeunload
  beforeupdate begin beginEvent blocked blur bounce boundary broadcast busy cached callschanged canplay
  canplaythrough cardstatechange cellchange cfstatechange change chargingchange chargingtimechange checking click
  close command commandupdate complete compositionend compositionstart compositionupdate connected connecting
  contextmenu controlselect copy cuechange cut dataavailable datachange dataerror datasetchanged datasetcomplete
  dblclick deactivate deliveryerror deliverysuccess devicefound devicelight devicemotion deviceorientation
  deviceproximity dialing disabled dischargingtimechange disconnected disconnecting DOMActivate DOMAttrModified
  DOMCharacterDataModified DOMFocusIn DOMFocusOut DOMMouseScroll DOMNodeInserted DOMNodeInsertedIntoDocument
  DOMNodeRemoved DOMNodeRemovedFromDocument DOMSubtreeModified downloading drag dragdrop dragend dragenter
  dragexit draggesture dragleave dragover dragstart drop durationchange emptied enabled end ended endEvent enter
  error errorupdate exit failed filterchange finish focus focusin focusout formchange forminput gamepadaxismove
  gamepadbuttondown gamepadbuttonup gamepadconnected gamepaddisconnected get hashchange headphoneschange held help
  holding icccardlockerror iccinfochange incoming input invalid keydown keypress keyup levelchange Load load
  loadeddata loadedmetadata loadend loadstart losecapture ly mark message mousedown mouseenter mouseleave
  mousemove mouseout mouseover mouseup mousewheel move moveend movestart MozAfterPaint MozAudioAvailable
  MozBeforeResize MozEdgeUICanceled MozEdgeUICompleted MozEdgeUIStarted mozfullscreenchange mozfullscreenerror
  MozMagnifyGesture MozMagnifyGestureStart MozMagnifyGestureUpdate MozMouseHittest MozMousePixelScroll
  moznetworkdownload moznetworkupload mozorientationchange mozpointerlockchange mozpointerlockerror
  MozPressTapGesture MozRotateGesture MozRotateGestureStart MozRotateGestureUpdate MozScrolledAreaChanged
  MozSwipeGesture MozSwipeGestureEnd MozSwipeGestureStart MozSwipeGestureUpdate MozTapGesture moztimechange
  nomatch noupdate obsolete offline online open overflow overflowchanged pagehide pageshow paint paste pause play
  playing popstate popuphidden popuphiding popupshowing popupshown progress propertychange ratechange
  readystatechange received removetrack repeat repeatEvent Request reset resize result resume resuming retrieving
  rowenter rowexit rowsdelete rowsinserted scroll seekcomplete seeked seeking select selectstart sending sent set
  show soundend soundstart speechend speechstart stalled start statechange statuschanged stkcommand stksessionend
  stop submit success suspend SVGAbort SVGError SVGLoad SVGResize SVGScroll SVGUnload SVGZoom text timeout
  timeupdate touchcancel touchend touchenter touchleave touchmove touchstart transitionend underflow unload
  updateready upgradeneeded userproximity ussdreceived versionchange voicechange volumechange waiting warning
  wheel zoom
`;

/** Matches a word even if there are spaces or slashes between its letters. */
const scattered = (word: string) => [...word].join('\\W*');

const anyOf = (words: string[]) => `(?:${words.join('|')})`;

// Matches what can precede the tag name: punctuation, or a prefix that ends in a colon. No part can match what the next
// one does, which avoids catastrophic backtracking on long runs of punctuation.
const LEAD = '(?:[^\\w<>]*\\w(?:[^<>"\'\\s]*\\w)?[^\\w<>"\'\\s:]*:)?\\W*';

const dangerousTag = `<${LEAD}${anyOf([...TAGS.map(scattered), `${anyOf(ENDED_TAGS.map(scattered))}[^>\\w]`])}`;

const events = EVENTS.trim().split(/\s+/);
const attributes = ['formaction', 'style', 'background', 'src', 'lowsrc', 'ping', `on${anyOf(events)}`];
const dangerousAttribute = `(?:<\\w[^]*?[\\s\\0/]|['"])${anyOf(attributes)}[\\s\\0]*=`;

/** Matches markup that could run a script. This is no replacement for escaping the text when it is displayed. */
export const REGEX_VALIDATED_XSS = new RegExp(`${dangerousTag}|${dangerousAttribute}`);
