import type { PageInfo } from '../engine/protocol';
import type { FormFields } from '../forms/FormFields';
import { positionOnPage } from '../view/pageOverlay';
import { useSignal } from './useSignal';

interface AccessiblePageProps {
  page: PageInfo;
  words: string;
  forms: FormFields;
}

const roles: Record<string, 'checkbox' | 'radio' | undefined> = { check: 'checkbox', radio: 'radio' };

/** Text and form fields of a page for screen readers and keyboard users. They lie invisibly over the rendered page. */
export function AccessiblePage({ page, words, forms }: AccessiblePageProps) {
  useSignal(forms.changes);
  return (
    <>
      <p class="spoken-words">{words}</p>
      {forms.onPage(page.key).map((widget) => {
        const { fieldName, label, kind, value, onValue, box, options, isPassword, isReadOnly, isOneOfSeveral } = widget;
        const role = roles[kind];
        // Buttons that share a field name are told apart by their choice.
        const isOneOfMany = kind === 'radio' || isOneOfSeveral;
        // The value may be just an index into the options. Use the option's label then.
        const choice = options[Number(onValue)]?.label ?? onValue;
        const said = role ? isOneOfMany && choice : !isPassword && value;
        return (
          <button
            key={`${fieldName} ${box.join()}`}
            type="button"
            class="field-spot"
            {...(role && { role, 'aria-checked': value === onValue })}
            aria-disabled={isReadOnly}
            aria-label={said ? `${label}: ${said}` : label}
            style={positionOnPage(page, box)}
            onClick={() => forms.fill(widget, page)}
            onFocus={({ relatedTarget }) => {
              const isBackFromField = relatedTarget instanceof Element && relatedTarget.matches('.field-edit');
              if (!isBackFromField) forms.enter(widget, page);
            }}
            onKeyDown={({ key, ctrlKey, metaKey }) => {
              // Typing opens the field again after Enter or Escape has closed it.
              if (key.length === 1 && key !== ' ' && !ctrlKey && !metaKey) forms.enter(widget, page);
            }}
          />
        );
      })}
    </>
  );
}
