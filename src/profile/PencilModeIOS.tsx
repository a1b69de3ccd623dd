/*
 * Lets iOS users choose what draws: finger and pencil, the pencil alone, or whatever the system is
 * set to. The choice is read from and dispatched to the app's store, with a toast as confirmation.
 * The entry for the system setting also tells its current value, which comes from the native
 * module and is local state of that entry's subtext.
 */
import { useEffect, useState } from 'react';
import { Trans, useTranslation } from 'react-i18next';
import { ToastService } from '@/services/dialogs/toastService';
import { getPencilMode } from '@/state/app/appSelectors';
import { IApplePencilMode, setPencilMode } from '@/state/app/appSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { RNPdfcore } from '@/viewer-bridge/document-view/penMode';
import { CheckMark } from './CheckMark';
import { SectionHeader } from './SectionHeader';
import { SectionItem } from './SectionItem';

/** Reads the system setting whenever the app comes to the foreground, because the user may have changed it. */
function useIsSystemPencilOnly() {
  const appState = useAppStateChange();
  // Stays `undefined` until the first answer arrives, and returns to that when a later read fails,
  // so an outdated value isn't kept.
  const [isPencilOnly, setIsPencilOnly] = useState<boolean>();
  useEffect(() => {
    // The effect runs on each change of the app's state, but going to the background needs no
    // read.
    if (appState !== AppStateStatus.active) return;
    RNPdfcore.getApplePencilSystem()
      .then(setIsPencilOnly)
      .catch(() => setIsPencilOnly(undefined));
  }, [appState]);
  return isPencilOnly;
}

/**
 * A component of its own, so that a new system value renders this subtext again and not the whole
 * list.
 */
function SystemSubText() {
  const { t } = useTranslation();
  // An unknown value counts as `false` here, so the text for both inputs shows while the setting
  // is being read or after a failure.
  const value = t(`pencilModeScreen.${useIsSystemPencilOnly() ? 'currentModeOnlyPencil' : 'currentModeBoth'}`);
  return (
    <Trans
      i18nKey="pencilModeScreen.systemSettingItemSubtext"
      values={{ value }}
      components={{ textBold: <Text type="caption" color={Colors.NEUTRAL} /> }}
    />
  );
}

export function PencilModeIOS() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const pencilMode = useAppSelector(getPencilMode);

  // Built during rendering because the texts need `t`. The order matters: the system entry gets no
  // bottom border, which suits its place at the end.
  const modes = [
    {
      mode: IApplePencilMode.FingerAndPencil,
      text: t('pencilModeScreen.fingerPencilItem'),
      subText: t('pencilModeScreen.fingerPencilItemSubtext'),
    },
    {
      mode: IApplePencilMode.PencilOnly,
      text: t('pencilModeScreen.onlyPencilItem'),
      subText: t('pencilModeScreen.onlyPencilItemSubtext'),
    },
    {
      mode: IApplePencilMode.SystemDefault,
      text: t('pencilModeScreen.systemSettingItem'),
      subText: <SystemSubText />,
    },
  ];

  // Shared by the three entries. The toast follows the dispatch directly, and choosing the current
  // mode again shows it too.
  const choose = (mode: IApplePencilMode) => {
    dispatch(setPencilMode(mode));
    ToastService.success({ msg: t('pencilModeScreen.pencilUpdateSuccess') });
  };

  return (
    <>
      <SectionHeader title={t('pencilModeScreen.drawSection')} subTitle={t('pencilModeScreen.drawSectionSubtextIOS')} />
      {modes.map(({ mode, text, subText }) => (
        <SectionItem
          key={mode}
          text={text}
          subText={subText}
          isBorderedBottom={mode !== IApplePencilMode.SystemDefault}
          isChosen={pencilMode === mode}
          iconRight={<CheckMark isChecked={pencilMode === mode} />}
          onPress={() => choose(mode)}
        />
      ))}
    </>
  );
}
