/** A name stands out from the words around it. */
interface Name {
  name: string;
}

export type Sentence = (string | Name)[];

export const named = (name?: string | null): Name => ({ name: name ?? '' });

/** Tagged text whose values are names or plain words; a missing one takes the space before it along. */
export const sentence = (words: TemplateStringsArray, ...values: Sentence): Sentence =>
  words.flatMap((text, index) => {
    const value = values[index];
    const isMissing = typeof value === 'object' && !value.name;
    return (isMissing ? [text.trimEnd()] : [text, value ?? '']).filter((part) => part !== '');
  });

const TAGS = /<\/?\w+>/;
const PLACEHOLDERS = /{{(\w+)}}/g;

/** A translated text, in which tags stand around names. They are filled in last: nothing in them counts as a tag. */
export const translatedSentence = (text: string, values: { [place: string]: string | undefined }): Sentence =>
  text.split(TAGS).map((part, index) => {
    const filled = part.replace(PLACEHOLDERS, (_place, name) => values[name] ?? '');
    const isName = index % 2 === 1 && filled !== 'you';
    return isName ? named(filled) : filled;
  });
