/*
 * Shows the steps of creating a Zurava under a shared header, or only the final message if none is
 * to be created. The current step and the screen's params come from one context, which the back
 * action, the progress bar's condition and the step content all follow. Going back from the second
 * step, or leaving the screen, empties the list of people from the same domain in the store.
 */
import { useContext, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { setUsersSameDomain } from '@/state/organization/organizationSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Colors } from '@/ui/theme/colors';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import { CreateZuravaContext, ProcessBarCreateZuravaType } from './createZuravaContext';
import { FinishCreateZurava } from './FinishCreateZurava';
import { ProcessBarCreateZurava } from './ProcessBarCreateZurava';
import { RequestSubmitted } from './RequestSubmitted';
import { SearchUserCreateZurava } from './SearchUserCreateZurava';
import { SetUpZurava } from './SetUpZurava';
import { withCreateZuravaContext } from './withCreateZuravaContext';

const { SET_UP_ZURAVA, ADD_COLLABORATORS, FINISH } = ProcessBarCreateZuravaType;

/** Returns the action of the back button, or undefined if the step has none. */
function useStepBack() {
  const goBack = useGoBack();
  const dispatch = useAppDispatch();
  const { process, setProcess, setUserDisable, paramsProps } = useContext(CreateZuravaContext);
  const { createNewZurava, disableJoin } = paramsProps;
  // The hooks above must run on every render, so the early returns start only here. A screen that
  // just shows a result has no step to return to.
  if (!createNewZurava) return undefined;
  // The first step leaves the screen, unless `disableJoin` is set; then it falls through to the
  // next check and gets no back button.
  if (process === SET_UP_ZURAVA && !disableJoin) return goBack;
  // Only the second step is left with an action. The finished step has none, so the user can't
  // return to the form after creation.
  if (process !== ADD_COLLABORATORS) return undefined;
  return () => {
    // Drops the choices and the people before returning, so the second step doesn't start with
    // those of the earlier attempt.
    setUserDisable([]);
    dispatch(setUsersSameDomain([]));
    setProcess(SET_UP_ZURAVA);
  };
}

function Step() {
  const { process, paramsProps } = useContext(CreateZuravaContext);
  // Checked before `createNewZurava`, so a finished process shows its result in either case.
  if (process === FINISH) return <FinishCreateZurava />;
  if (process === ADD_COLLABORATORS) return <SearchUserCreateZurava />;
  // Reached for the first step. Without a Zurava to create, the same step shows that the request
  // was submitted.
  return paramsProps.createNewZurava ? <SetUpZurava /> : <RequestSubmitted />;
}

/** Creates a Zurava in three steps. If the user has joined one or requested to, only the result is shown. */
export const CreateZurava = withCreateZuravaContext(function CreateZurava() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const { paramsProps } = useContext(CreateZuravaContext);
  const { bottom } = useSafeAreaInsets();
  // Undefined hides more than the action: the header also gets no title and a disabled back
  // button.
  const goBack = useStepBack();
  useSwallowBackKey();

  // The outer function does nothing on mount and returns the cleanup, which empties the list on
  // unmount. `void` drops the result of the dispatch, because a cleanup must not return a value.
  useEffect(() => () => void dispatch(setUsersSameDomain([])), [dispatch]);

  // The 16 is added to the inset of the device: an inset of 34 gives a padding of 50, and no inset
  // still leaves 16.
  return (
    <View style={[styles.page, { paddingBottom: bottom + 16 }]}>
      <TavixHeader
        enableGoBack={Boolean(goBack)}
        onPressIconLeft={goBack}
        title={goBack && t('createZuravaScreen.back')}
        titleType="body2_medium"
      />
      <View style={styles.body}>
        {paramsProps.createNewZurava && <ProcessBarCreateZurava />}
        <Step />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  body: { flex: 1, paddingHorizontal: 24 },
});
