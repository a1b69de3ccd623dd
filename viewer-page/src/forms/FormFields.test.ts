/*
 * Checks that `FormFields` keeps the value of a combo box and its selected option in step, even
 * when a value arrives while the fields are still being read. The engine, layers and document are
 * minimal stubs.
 */
import type { History } from '../annotations/History';
import type { AppBridge } from '../bridge/AppBridge';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { FormWidget } from '../engine/protocol';
import type { Permissions } from '../Permissions';
import type { PageLayers } from '../view/PageLayers';
import { FormFields } from './FormFields';

it('shows the latest value of a list, even if it changed while its page was loading', async () => {
  const options = ['Denmark', 'Spain'].map((label) => ({ label, isSelected: label === 'Denmark' }));
  const country = { fieldName: 'country', kind: 'combo', value: 'Denmark', options } as FormWidget;
  const engine = {
    readWidgets: async () => [country],
    setFieldValues: async () => ({ pageKeys: [], calculated: [] }),
  } as unknown as EngineClient;
  const layers = { onMount() {} } as unknown as PageLayers;
  const document = { indexOfPage: () => 0 } as unknown as OpenDocument;
  const forms = new FormFields(engine, {} as AppBridge, {} as Permissions, {} as History, layers, document);
  const chosen = () => forms.onPage(1).map(({ value }) => [value, options.find(({ isSelected }) => isSelected)?.label]);

  // Not awaited, so the first `applyValues` finds no loaded field and only records 'Spain', which
  // replaces 'Denmark' once reading ends.
  forms.prepare(1);
  await forms.applyValues([{ name: 'country', value: 'Spain' }]);
  expect(chosen()).toEqual([['Spain', 'Spain']]);
  // The field is loaded by now, so this value reaches it directly through `showValues`.
  await forms.applyValues([{ name: 'country', value: 'Denmark' }]);
  expect(chosen()).toEqual([['Denmark', 'Denmark']]);
});
