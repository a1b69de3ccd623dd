/** A name is shown in bold. */
interface Name {
  name: string;
}

export type Sentence = (string | Name)[];

/** The longest name that the app accepts. Longer ones from elsewhere would push other notifications off the screen. */
const MAX_NAME_LENGTH = 255;

export const named = (name?: string | null): Name => ({ name: (name ?? '').slice(0, MAX_NAME_LENGTH) });

/** Template tag whose values are names or text. If a name is missing, the space before it is removed as well. */
export const sentence = (words: TemplateStringsArray, ...values: Sentence): Sentence =>
  words.flatMap((text, index) => {
    const value = values[index];
    const isMissing = typeof value === 'object' && !value.name;
    return (isMissing ? [text.trimEnd()] : [text, value ?? '']).filter((part) => part !== '');
  });

const TAGS = /<\/?\w+>/;
const PLACEHOLDERS = /{{(\w+)}}/g;

/** Parses a translated text that has tags around names. Names are inserted last, so that tags in them are ignored. */
export const translatedSentence = (text: string, values: { [key: string]: string | undefined }): Sentence =>
  text.split(TAGS).map((part, index) => {
    const filled = part.replace(PLACEHOLDERS, (_match, name) => values[name] ?? '');
    const isName = index % 2 === 1 && filled !== 'you';
    return isName ? named(filled) : filled;
  });
