/*
 * Checks the configured i18n instance as a whole: its starting language, its texts after a change
 * to French, and what is stored.
 */
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { i18n } from './i18n';

test('shows English texts for a language without its own, and saves the chosen language', async () => {
  expect(i18n.language).toBe('en');
  await i18n.changeLanguage('fr');
  expect(i18n.t('modalSessionExpired.title')).toBe('Still with us?');
  // French holds this older text itself, while the title above falls back to English.
  expect(i18n.t('deleteAccountScreen.btnDeleteAccount')).toBe('Delete account');
  expect(i18n.t('listEmotionFeedback.Not Bad')).toBe('Not Bad');
  expect(i18n.t('modalSessionExpired.content', { value: '<b>' })).toContain('<body2_medium><b></body2_medium>');
  expect(keyValueStore.getString('tavix:language-key')).toBe('fr');
});
