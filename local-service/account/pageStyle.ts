/**
 * Holds what the HTML pages share: a function that prepares text for markup, and their style
 * sheet. `escaped` turns the five special characters into numeric references, so `<`, with
 * character code 60, becomes `&#60;`. Both quote signs are included, which makes the result fit
 * for attribute values too. Escape a text just once, since a second call would escape the `&` of
 * the first result.
 */
export const escaped = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);

/**
 * `minmax(0, 1fr)` lets the column of people become narrower than its longest word.
 */
export const pageStyle = `
  :root { font-family: system-ui, sans-serif; color: #102d42; background: #f1f5f8 }
  body { margin: 0; display: grid; place-items: center; min-height: 100vh }
  main { width: min(92vw, 400px); margin: 24px 0; padding: 28px; background: #fff; border-radius: 16px;
    box-sizing: border-box; box-shadow: 0 8px 32px #102d4214 }
  h1 { margin: 0 0 4px; font-size: 22px } h2 { font-size: 14px; margin: 28px 0 8px }
  p { margin: 0 0 20px; color: #618198; font-size: 14px; line-height: 1.45 }
  label { display: block; font-size: 13px; margin-bottom: 14px }
  input { display: block; width: 100%; box-sizing: border-box; margin-top: 6px; padding: 11px 12px; font: inherit;
    border: 1px solid #cdd3e0; border-radius: 8px }
  button { width: 100%; padding: 12px; font: inherit; font-weight: 600; border: 0; border-radius: 8px; cursor: pointer;
    background: #f2385a; color: #fff; margin-bottom: 8px }
  button.danger { background: #c62f3d } button.quiet { background: #f1f5f8; color: inherit }
  .problem { color: #c62f3d }
  .people { display: grid; grid-template-columns: minmax(0, 1fr); gap: 6px; max-height: 300px; overflow: auto }
  .people button { display: block; text-align: left; font-weight: 400; padding: 9px 12px; margin: 0; color: inherit;
    background: #f1f5f8; font-size: 14px; overflow-wrap: anywhere }
  .people small { display: block; color: #618198; margin-top: 2px }
`;
