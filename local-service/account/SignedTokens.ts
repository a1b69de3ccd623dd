import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

const base64 = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

type Purpose = 'identity' | 'profilePage' | 'invitation' | 'signature' | 'upload';

/** JSON web tokens that only this run of the service can have made. Each says what it is for, and is good for that alone. */
export class SignedTokens {
  private readonly key = randomBytes(32);

  sign(purpose: Purpose, content: object): string {
    const text = `${base64({ alg: 'HS256', typ: 'JWT' })}.${base64({ ...content, purpose })}`;
    return `${text}.${this.signature(text)}`;
  }

  /** The content, or nothing when the token was not made here for this, or was changed. */
  read<Content extends object>(purpose: Purpose, token = ''): Content | null {
    const [head, body, given = ''] = token.split('.');
    const expected = Buffer.from(this.signature(`${head}.${body}`));
    const isGenuine = given.length === expected.length && timingSafeEqual(Buffer.from(given), expected);
    const content = isGenuine ? JSON.parse(Buffer.from(body, 'base64url').toString()) : null;
    return content?.purpose === purpose ? content : null;
  }

  private signature(text: string): string {
    return createHmac('sha256', this.key).update(text).digest('base64url');
  }
}
