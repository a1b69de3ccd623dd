import { useTranslation } from 'react-i18next';
import { useAppDispatch } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { OutcomeView } from './OutcomeView';
import { enterFirstZurava } from './onboardingSaga';

/** Somebody else has to let the person in; until then they work in a Zurava of their own. */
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
