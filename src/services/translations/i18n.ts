import i18n from 'i18next';
import { initReactI18next } from 'react-i18next';
import { earlierEnglishTexts } from './earlierEnglishTexts';
import { englishTexts } from './englishTexts';
import { storedLanguageDetector } from './storedLanguageDetector';

export const defaultNS = 'en';

const earlier = { [defaultNS]: earlierEnglishTexts };

i18n
  .use(storedLanguageDetector)
  .use(initReactI18next)
  .init({
    resources: {
      en: { [defaultNS]: englishTexts },
      es: earlier,
      fr: earlier,
      pt: earlier,
      vi: earlier,
    },
    ns: [defaultNS],
    defaultNS,
    fallbackLng: 'en',
    // React renders texts without interpreting markup, so they need no escaping.
    interpolation: { escapeValue: false },
    // Translations are bundled with the app, so nothing has to load.
    react: { useSuspense: false },
  });

export { i18n };
