/*
 * Lets Android users choose whether the stylus acts as a pen and, if so, whether the finger draws
 * too. Both settings live in the app's store: the selectors feed the switch and the check marks,
 * and a change is dispatched and then confirmed with a toast. The second setting depends on the
 * first, so its whole section is greyed out and blocked while the switch is off.
 */
import { Trans, useTranslation } from 'react-i18next';
import { Switch, View } from 'react-native';
import { ToastService } from '@/services/dialogs/toastService';
import { getPencilMode, getStylusAsPen } from '@/state/app/appSelectors';
import { setPencilMode, setStylusAsPen } from '@/state/app/appSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { CheckMark } from './CheckMark';
import { SectionHeader } from './SectionHeader';
import { SectionItem } from './SectionItem';

/**
 * `fingerDraws` is the very value that is stored as the pencil mode, so `true` selects the first
 * entry and `false` the second. The texts are the ends of translation keys, and `as const` keeps
 * their literal types for the keys built from them.
 */
const modes = [
  { fingerDraws: true, text: 'fingerStylusItem', subText: 'fingerStylusItemSubtext' },
  { fingerDraws: false, text: 'onlyStylusItem', subText: 'onlyStylusItemSubtext' },
] as const;

export function PencilModeAndroid() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const pencilMode = useAppSelector(getPencilMode);
  // Gates the lower section. Turning it off leaves `pencilMode` as it is here, so the earlier
  // choice keeps its check mark, in grey.
  const isStylusPen = useAppSelector(getStylusAsPen);
  const confirm = () => ToastService.success({ msg: t('pencilModeScreen.stylusUpdateSuccess') });

  // `activeThumbColor` is a prop of React Native for Web, and spreading it in gets it past the
  // type check of `Switch`. In the lower section `pointerEvents` stops touches, and the missing
  // `onPress` makes the entries plain views. The latter is needed because `disabled` on a
  // `SectionItem` changes just its colours.
  return (
    <>
      <SectionHeader title={t('pencilModeScreen.generalSection')} />
      <SectionItem
        text={t('pencilModeScreen.useStylusAsPen')}
        subText={t('pencilModeScreen.useStylusAsPenSubtext')}
        iconRight={
          <Switch
            accessibilityLabel={t('pencilModeScreen.useStylusAsPen')}
            value={isStylusPen}
            trackColor={{ true: Colors.PRIMARY, false: Colors.NEUTRAL_30 }}
            thumbColor={Colors.WHITE}
            {...{ activeThumbColor: Colors.WHITE }}
            onValueChange={(isOn) => {
              dispatch(setStylusAsPen(isOn));
              confirm();
            }}
          />
        }
      />
      <View style={{ pointerEvents: isStylusPen ? 'auto' : 'none' }} aria-disabled={!isStylusPen}>
        <SectionHeader
          title={t('pencilModeScreen.drawSection')}
          disabled={!isStylusPen}
          subTitle={
            <Trans
              i18nKey="pencilModeScreen.drawSectionSubtextAndroid"
              components={{
                textBold: <Text type="caption" color={isStylusPen ? Colors.NEUTRAL : Colors.NEUTRAL_30} />,
              }}
            />
          }
        />
        {modes.map(({ fingerDraws, text, subText }) => (
          <SectionItem
            key={text}
            text={t(`pencilModeScreen.${text}`)}
            subText={t(`pencilModeScreen.${subText}`)}
            disabled={!isStylusPen}
            isChosen={pencilMode === fingerDraws}
            isBorderedBottom={fingerDraws}
            iconRight={
              <CheckMark
                isChecked={pencilMode === fingerDraws}
                color={isStylusPen ? Colors.PRIMARY : Colors.NEUTRAL_20}
              />
            }
            onPress={
              isStylusPen
                ? () => {
                    // Choosing the current mode again isn't filtered out: it dispatches the same
                    // value and shows the toast once more.
                    dispatch(setPencilMode(fingerDraws));
                    confirm();
                  }
                : undefined
            }
          />
        ))}
      </View>
    </>
  );
}
