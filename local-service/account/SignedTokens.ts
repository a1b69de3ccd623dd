import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

const base64 = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

type Purpose = 'identity' | 'profilePage' | 'invitation' | 'signature' | 'upload';

/** Signs JSON web tokens with a key that is created at each start. Each token is valid for one purpose only. */
export class SignedTokens {
  private readonly key = randomBytes(32);

  sign(purpose: Purpose, content: object): string {
    const text = `${base64({ alg: 'HS256', typ: 'JWT' })}.${base64({ ...content, purpose })}`;
    return `${text}.${this.signature(text)}`;
  }

  /** Returns null if the signature or the purpose is wrong. */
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
