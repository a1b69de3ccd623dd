import { useContext, useEffect, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { getTeamSelected, getTeams } from '@/state/authentication/authenticationSelectors';
import { setTeamSelected } from '@/state/authentication/authenticationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { GlobalContext } from '@/ui/globalContext';
import { TeamNameComponent } from './TeamNameComponent';

const MARGIN = 24;

/** Selects the first team if no team of this Zurava is selected. Until then, the Teams tab loads no documents. */
export function useListedTeam(isTeamTab: boolean) {
  const dispatch = useAppDispatch();
  const teams = useAppSelector(getTeams);
  const selected = useAppSelector(getTeamSelected);

  useEffect(() => {
    if (!isTeamTab) return;
    const isListed = teams?.some(({ _id }) => _id === selected?._id);
    // If the Zurava has no teams, this clears the previous selection.
    if (teams && !isListed && selected !== teams[0]) dispatch(setTeamSelected(teams[0]));
  }, [isTeamTab, teams, selected, dispatch]);
}

/** Teams of the selected Zurava. The documents of the selected team are shown below. */
export function DocumentTeam() {
  const teams = useAppSelector(getTeams);
  const { measureTeamNameInWindow, setMeasureTeamNameInWindow } = useContext(GlobalContext);

  const list = useRef<ScrollView>(null);
  const scrollTo = (x: number) => list.current?.scrollTo({ x: x - MARGIN, animated: false });

  if (!teams?.length) return null;
  return (
    <ScrollView
      ref={list}
      horizontal
      showsHorizontalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={() => measureTeamNameInWindow && setMeasureTeamNameInWindow(undefined)}
      contentContainerStyle={styles.teams}
    >
      {teams.map((team) => (
        <TeamNameComponent key={team._id} item={team} onSelectedLaidOut={scrollTo} />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ teams: { paddingTop: 16, paddingHorizontal: MARGIN, gap: 12 } });
