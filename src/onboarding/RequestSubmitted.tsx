import { useTranslation } from 'react-i18next';
import { useAppDispatch } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { OutcomeView } from './OutcomeView';
import { enterFirstZurava } from './onboardingSaga';

/** Shown after a request to join a Zurava. Until it is accepted, the user works in their own one. */
export function RequestSubmitted() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  return (
    <OutcomeView
      title={t('setUpZurava.yourRequestHasBeenSubmitted')}
      image={ImageAssets.REQUEST_ZURAVA_SUCCESS}
      onStart={() => dispatch(enterFirstZurava())}
    >
      <Text center gray>
        {t('setUpZurava.contentWellDone')}
      </Text>
    </OutcomeView>
  );
}
