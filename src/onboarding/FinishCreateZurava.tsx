/*
 * Renders the closing screen of the onboarding in one of two versions, depending on whether the
 * route params carry a joined Zurava. Both are drawn by OutcomeView and differ in wording, picture
 * and in what the button starts: a dispatched saga action for a joined Zurava, the context's
 * creation handler for a new one.
 */
import { useContext } from 'react';
import { useAppDispatch } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { CreateZuravaContext } from './createZuravaContext';
import { OutcomeView } from './OutcomeView';
import { enterJoinedZurava } from './onboardingSaga';

/** Last step. Its button creates the new Zurava, or opens the one that the user has joined. */
export function FinishCreateZurava() {
  const dispatch = useAppDispatch();
  const { dataCreateZurava, handleCreateZurava, paramsProps } = useContext(CreateZuravaContext);
  const { joinZurava, orgId } = paramsProps;
  // Both versions take the name from the context, not from the params, and show none while
  // dataCreateZurava is undefined.
  const name = <Text type="body2_semiBold">{dataCreateZurava?.name}</Text>;

  // An empty string is falsy, so it leads to the creation version below.
  if (joinZurava) {
    return (
      <OutcomeView
        title="Success 🎉 You're in!"
        image={ImageAssets.JOIN_ZURAVA_SUCCESS}
        onStart={() => dispatch(enterJoinedZurava({ orgId }))}
      >
        <Text center gray>
          You're now a member of the {name} Zurava. Explore your Zurava's work in progress or upload something to share.
        </Text>
      </OutcomeView>
    );
  }
  return (
    <OutcomeView
      title="We're in action!"
      image={ImageAssets.CREATE_ZURAVA_SUCCESS}
      onStart={() => handleCreateZurava(true)}
    >
      <Text center gray>
        Nice one, {name} Zurava is good to go. Start collaborating with your team and get stuff done in Tavix.
      </Text>
    </OutcomeView>
  );
}
