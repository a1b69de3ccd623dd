/*
 * Follows a signed order form through a calculation, two users and a page change. `orderForm`
 * builds the file, which is uploaded through the service and opened in two browsers of the same
 * user. Each fills in different fields, and the total must reach the first browser and survive
 * reopening. The download is then read with another PDF reader, before a rotation brings up the
 * signature warning.
 */
import { PDFBool, PDFDocument, PDFName, PDFString, TextAlignment } from '@cantoo/pdf-lib';
import { signFile } from '../jest/signFile';
import { signInAt } from '../local-service/testing/TestApp';
import { DocumentSteps } from './documentSteps';
import { expect, test } from './fixtures';
import { button } from './homeSteps';
import { maya } from './people';
import { readWithPdfjs } from './readWithPdfjs';
import { startAs } from './signIn';

/** An order form as an office program creates it, signed by the seller. */
async function orderForm() {
  const file = await PDFDocument.create();
  const page = file.addPage([400, 560]);
  const form = file.getForm();
  for (const [index, name] of ['name', 'count', 'price', 'total'].entries()) {
    const field = form.createTextField(name);
    field.setAlignment(TextAlignment.Right);
    // Places the fields below each other, at y 400, 340, 280 and 220.
    field.addToPage(page, { x: 60, y: 400 - index * 60, width: 200, height: 24, borderWidth: 0 });
  }
  const JS = PDFString.of('AFSimple_Calculate("PRD", new Array ("count", "price"));');
  const total = form.getTextField('total');
  total.enableReadOnly();
  // The calculate action of the field, which multiplies count by price: 3 and 2.5 give 7.5. The
  // field is read-only, so its value can only come from here.
  total.acroField.dict.set(PDFName.of('AA'), file.context.obj({ C: { S: 'JavaScript', JS } }));
  form.acroForm.dict.set(PDFName.of('NeedAppearances'), PDFBool.True);
  return signFile(await file.save({ useObjectStreams: false }));
}

async function fill(document: DocumentSteps, name: string, value: string) {
  // The first Enter starts editing and the second confirms. The label then includes the value, as
  // in "count: 3".
  await document.button(name).focus();
  await document.page.keyboard.press('Enter');
  await document.page.keyboard.type(value);
  await document.page.keyboard.press('Enter');
  await expect(document.button(`${name}: ${value}`)).toBeAttached();
}

test('a form that two users fill in shows the same to everybody, and stays signed until its pages change', async ({
  page,
  openBrowser,
  service,
}) => {
  const bytes = await orderForm();
  await (await signInAt(service, maya)).upload(new Blob([new Uint8Array(bytes)]), 'Order.pdf');
  const openForm = async (browser: typeof page) => {
    await startAs(browser, maya, 'Maya Lindqvist');
    const document = new DocumentSteps(browser);
    await document.open('Order');
    return document;
  };
  const mine = await openForm(page);
  const theirs = await openForm(await openBrowser());
  await fill(mine, 'name', 'Пётр');
  await fill(mine, 'count', '3');
  await fill(theirs, 'price', '2.5');
  await expect(mine.button('total: 7.5')).toBeAttached();
  await mine.leave();
  await mine.open('Order');
  await expect(mine.button('total: 7.5')).toBeAttached();

  const saved = await mine.download();
  // The signature covers the original bytes, so changes may only be appended after them.
  expect(saved.subarray(0, bytes.length).equals(bytes)).toBe(true);
  const [{ texts, colorAt }] = await readWithPdfjs(saved);
  expect(texts).toEqual(expect.arrayContaining(['3', '2.5', '7.5']));
  // The name is an image, aligned to the right.
  const isDark = (left: number) =>
    Array.from({ length: 40 * 16 }, (_, at) => colorAt(left + (at % 40), 140 + Math.floor(at / 40))[0] < 128);
  // The field reaches from x 60 to 260. Each sample is 40 wide and 16 high: the one at 64 must be
  // empty, and the one at 216 must contain dark pixels.
  expect([isDark(64).includes(true), isDark(216).includes(true)]).toEqual([false, true]);

  await mine.button('Pages').click();
  await mine.button('Select page 1').click();
  await mine.button('Rotate').click();
  // Cancelling must not count as consent, so the second attempt asks again.
  await expect(page.getByText('This document has a digital signature')).toBeVisible();
  await button(page, 'Cancel').click();
  await mine.button('Rotate').click();
  await button(page, 'Continue').click();
  await mine.frame.getByRole('region', { name: 'Pages' }).getByRole('button', { name: 'Close' }).click();
  await expect(page.getByText('Syncing is done!')).toBeVisible({ timeout: 30_000 });
});
