/*
 * Opens and saves an encrypted file twice with the engine, then reads its metadata with pdf-lib,
 * so that the engine doesn't judge its own output.
 */
import { decodePDFRawStream, PDFDocument, PDFName, type PDFRawStream } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';

it('keeps the metadata of a protected file after several saves', async () => {
  const call = await startEngine();
  let bytes = await makeFile((file) => {
    const metadata = file.context.flateStream('<x>Lease</x>', { Type: 'Metadata', Subtype: 'XML' });
    file.catalog.set(PDFName.of('Metadata'), file.context.register(metadata));
    file.encrypt({ userPassword: 'key', ownerPassword: 'key' });
  });
  // The second round opens what the engine itself wrote in the first.
  for (let times = 0; times < 2; times++) {
    await call('openFile', bytes.slice(0), 'key');
    bytes = await call<ArrayBuffer>('saveFile', [], []);
  }
  const saved = await PDFDocument.load(bytes, { password: 'key' });
  const metadata = saved.catalog.lookup(PDFName.of('Metadata')) as PDFRawStream;
  // The capital letter matters: withHiddenMetadataType makes it a small one for PDFium, and
  // restoreMetadataType turns it back.
  expect(String(metadata.dict.get(PDFName.of('Type')))).toBe('/Metadata');
  expect(Buffer.from(decodePDFRawStream(metadata).decode()).toString()).toBe('<x>Lease</x>');
});
