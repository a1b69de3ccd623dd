/*
 * Builds a one-page PDF form in memory and returns its bytes as a stored file. The page, the form
 * and the fonts are shared by all steps, and each row places its label and its field from the same
 * y. As y counts from the bottom of the page, later rows have smaller values.
 */
import { PDFDocument, rgb, StandardFonts } from '@cantoo/pdf-lib';
import type { StoredFile } from './Storage';

const ink = rgb(0.12, 0.15, 0.22);

/** Creates a PDF form with every type of field. */
export async function sampleForm(title: string): Promise<StoredFile> {
  const pdf = await PDFDocument.create();
  pdf.setTitle(title);
  const font = await pdf.embedFont(StandardFonts.Helvetica);
  const bold = await pdf.embedFont(StandardFonts.HelveticaBold);
  const page = pdf.addPage([595, 842]);
  const form = pdf.getForm();
  const label = (text: string, y: number) => page.drawText(text, { x: 64, y, size: 12, font, color: ink });
  // Starts 7 points below the baseline of the label, so that 12 point text is centred beside a
  // field 24 points high.
  const box = (y: number, height = 24) => ({ x: 220, y: y - 7, width: 300, height, borderWidth: 1 });

  page.drawText(title, { x: 64, y: 752, size: 24, font: bold, color: ink });
  // The rows are at 690, 646, 602 and 558, and the dropdown goes on with the same step at 514.
  for (const [index, name] of ['First name', 'Last name', 'Email', 'Phone'].entries()) {
    label(name, 690 - index * 44);
    form.createTextField(name).addToPage(page, box(690 - index * 44));
  }
  label('Country', 514);
  const country = form.createDropdown('Country');
  country.addOptions(['Denmark', 'Finland', 'Germany', 'Norway', 'Spain', 'Sweden']);
  country.addToPage(page, box(514));
  label('Days', 470);
  const days = form.createOptionList('Days');
  days.addOptions(['Monday', 'Wednesday', 'Friday']);
  // The list reaches from 423 to 487, which is also where a field of normal height at 470 would
  // end.
  days.addToPage(page, box(430, 64));
  label('Contact me by', 380);
  const contact = form.createRadioGroup('Contact');
  for (const [index, way] of ['Email', 'Phone'].entries()) {
    contact.addOptionToPage(way, page, { x: 220 + index * 120, y: 376, width: 16, height: 16 });
    page.drawText(way, { x: 242 + index * 120, y: 380, size: 12, font, color: ink });
  }
  form.createCheckBox('Agreed').addToPage(page, { x: 64, y: 330, width: 16, height: 16 });
  page.drawText('I have read the terms.', { x: 90, y: 334, size: 12, font, color: ink });
  return { bytes: await pdf.save(), mimeType: 'application/pdf' };
}
