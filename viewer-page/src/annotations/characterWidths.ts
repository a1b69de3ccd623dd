/**
 * Characters of the viewer's font by width, in thousandths of the font size. Characters with an accent are only listed
 * if it makes them wider. In PDF files, Helvetica has the same widths.
 */
const charactersByWidth: Record<number, string> = {
  191: "'",
  222: 'ijlłſιіј‘’‚',
  260: '|¦',
  278: '\t !,./:;I[\\]ft\u00a0ìíîïĩīĭıŧ·ΙІї',
  292: 'ľ',
  333: '()-`r¡¨²³´·¸¹“”„‹›',
  334: '{}ŀ',
  350: '•',
  355: '"',
  365: 'ºг',
  370: 'ª',
  375: 'ť',
  389: '*Ί',
  400: '°τ',
  411: 'ґ',
  446: 'ĳεζк',
  458: 'ξзт',
  469: '^',
  489: 'ςҐ',
  500: 'JcksvxyzĸγκλνЈсухѕ',
  513: 'эє₫',
  525: 'χчь',
  537: '¶в',
  549: '±÷υГпя',
  552: '¯Γнџ',
  556: '#$0123456789?L_abdeghnopqu¢£¤¥§«»ðþđħĿŁŋηθοаеорђћ–†‡€',
  559: 'δи',
  576: 'µβμρбц',
  584: '+<=>~¬×αКдл',
  611: 'FTZ¿ßøŉŦΖΤЗТ',
  618: 'ďΣσ',
  635: 'Уъ',
  656: 'ơΞφБЛЬớờởỡợ',
  667: '&ABEKPSVXYÞΑΒΕΚΡΥΧЅАВЕРХЧ',
  677: 'ưΔΛДжứừửữự',
  690: 'πм',
  703: 'ẞ',
  722: 'CDHNRUwÐĐĦΗΝΠψЄЏИНПСЭЯы',
  723: 'Ŋ',
  737: '©®Ĳ',
  748: 'ΩЦ',
  760: 'ΏФю',
  778: 'GOQØΘΟО',
  784: 'Έω',
  802: 'ΦЪш',
  813: 'њ',
  833: 'MmΜМфщ',
  834: '¼½¾',
  838: 'ΉΨ',
  854: 'ƯЋỨỪỬỮỰ',
  865: 'ƠΎЂỚỜỞỠỢ',
  889: '%æЫ',
  906: 'љ',
  923: 'ЖШ',
  944: 'WœЩ',
  1000: 'ÆŒ—…‰™',
  1015: '@ЊЮ',
  1057: 'Љ',
  1073: '№',
};

const widths = new Map(
  Object.entries(charactersByWidth).flatMap(([width, characters]) =>
    Array.from(characters, (character): [string, number] => [character, Number(width) / 1000]),
  ),
);

const withoutWidth = /[\p{Mn}\p{Me}\p{Cf}\p{Cc}]/u;
const fullWidth =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}\p{Extended_Pictographic}\u3000-\u303f\uff01-\uff60]/u;

const knownWidth = (character: string) => widths.get(character) ?? widths.get(character.normalize('NFD')[0]);

/** An estimate for characters that only the fonts of the device contain, in multiples of the font size. */
function estimateWidth(character: string): number {
  if (withoutWidth.test(character)) return 0;
  return fullWidth.test(character) ? 1 : 0.6;
}

/** The same on every device, in multiples of the font size. */
export const widthOfCharacter = (character: string) => knownWidth(character) ?? estimateWidth(character);

/** True if the viewer's font contains all characters. Other fonts may be wider than `widthOfCharacter` says. */
export const isInFont = (text: string) =>
  Array.from(text).every((character) => knownWidth(character) !== undefined || withoutWidth.test(character));
