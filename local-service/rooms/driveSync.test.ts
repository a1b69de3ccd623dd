/*
 * Plays one Drive sync conversation over sockets against a running service and reads the
 * document's unsynced set after the replies. An edit puts the annotation's id into the set, a
 * request hands out a batch with its own id, and a reply quoting that batch id settles it. Further
 * edits between request and reply show which replies may clear the set.
 */
import { newDocument } from '../database/newRecords';
import { TestService } from '../testing/TestApp';

const square = (color: string, date: string) =>
  `<xfdf><add><square name="m" page="0" title="maya.lindqvist@fernhill.example" color="${color}" date="D:${date}Z" rect="1,1,9,9"/></add></xfdf>`;

test('treats an annotation as synced only if its latest version was written to the drive', async () => {
  const running = await TestService.start();
  const app = await running.signIn('maya.lindqvist@fernhill.example');
  const location = { type: 'PERSONAL' as const, personId: app.id };
  const given = { name: 'a.pdf', ownerId: app.id, location, service: 'google' as const, remoteId: 'drive-1', size: 1 };
  const document = newDocument(running.service.database, { ...given, enableGoogleSync: true });
  const question = { documentId: document._id, remoteId: 'drive-1' };
  const socket = await app.connect();
  const send = (event: string, payload: object) => socket.emitWithAck(event, payload);
  const change = (color: string, date: string) =>
    send('annotationChanged', { roomId: document._id, annotationId: 'm', xfdf: square(color, date) });
  // The listener has to be in place before the request goes out, because the service emits the
  // event while it handles the request.
  const ask = async () => {
    const answer = new Promise<{ dataSync: { annotations: object[] } }>((resolve) =>
      socket.once('googleSync', resolve),
    );
    await send('requestAutoSync', question);
    return (await answer).dataSync;
  };

  await change('#FF0000', '20260102030405');
  const first = await ask();
  expect(first.annotations).toEqual([{ annotationId: 'm' }]);
  await change('#00FF00', '20260102030406');
  // The batch was made for #FF0000, but #00FF00 is stored by now, so the id stays unsynced and the
  // next request returns it again.
  await send('responseAutoSync', { ...question, dataSync: first });
  const second = await ask();
  // A wrong file id and an unknown batch id are both refused before the pending batch is touched,
  // so the correct reply below still finds it.
  await send('responseAutoSync', { ...question, remoteId: 'another', dataSync: second });
  await send('responseAutoSync', { ...question, dataSync: { ...second, id: 'invented' } });
  expect([...document.unsynced]).toEqual(['m']);
  await send('responseAutoSync', { ...question, dataSync: second });
  expect([...document.unsynced]).toEqual([]);

  await change('#0000FF', '20260102030407');
  const third = await ask();
  const colleague = await app.connect();
  const isTold = new Promise<{ dataSync: object; fileVersions: string[] }>((resolve) =>
    colleague.once('googleSync', resolve),
  );
  // The versions v1 and v2 come from the reply below, so the colleague's answer has to wait until
  // the first app has replied.
  await colleague.emitWithAck('requestAutoSync', question);
  await change('#000000', '20260102030408');
  await send('responseAutoSync', { ...question, dataSync: third, fileVersions: ['v1', 'v2'] });
  expect(await isTold).toMatchObject({
    dataSync: { annotations: [{ annotationId: 'm' }] },
    fileVersions: ['v1', 'v2'],
  });

  await app.close();
  await running.service.close();
});
