/*
 * Manages the form for the name, purpose and visibility of a new Zurava. Its values start from
 * what the surrounding context has kept, or from the email address on a first visit. Continuing
 * validates the name, settles the visibility, if necessary by asking the user, and hands
 * everything to the context, which chooses the next step.
 */
import { useContext, useEffect, useState } from 'react';
import { getDomainFromEmail, getNameZuravaByEmail } from '@/services/texts/textHelpers';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { setListUserFound } from '@/state/document/documentSlice';
import { DomainVisibilitySetting, type OrgSetUpType } from '@/state/organization/organizationEnums';
import { getUsersSameDomain } from '@/state/organization/organizationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { CreateZuravaContext } from './createZuravaContext';
import { suggestOpenZurava } from './suggestOpenZurava';
import { validateZuravaName } from './validateZuravaName';

/** Domain of the service's own staff, which has too many people to invite. */
const STAFF_DOMAIN = 'tavix.example';

/** Based on the email address or its domain. A name with a dot would be rejected as a URL. */
const suggestName = (email: string, isPopularDomain: boolean) =>
  getNameZuravaByEmail(email, isPopularDomain).replaceAll('.', ' ');

export function useSetUpZurava() {
  const dispatch = useAppDispatch();
  const { email = '', isPopularDomain = false } = useAppSelector(getCurrentUser);
  const { handleNextSetupZurava, dataCreateZurava } = useContext(CreateZuravaContext);
  const domain = getDomainFromEmail(email);
  // A name entered earlier takes precedence. For a suggestion, "site.example" would become "site
  // example". The initializer runs once, so later changes to the user data don't overwrite the
  // input.
  const [name, setName] = useState(() => dataCreateZurava?.name ?? suggestName(email, isPopularDomain));
  const [fault, setFault] = useState<string>();
  const [purpose, setPurpose] = useState<OrgSetUpType>();
  // Open on a first visit, because a missing setting differs from `VISIBLE_NEED_APPROVE` too.
  const [isOpenToDomain, setIsOpenToDomain] = useState(
    dataCreateZurava?.settings?.domainVisibility !== DomainVisibilitySetting.VISIBLE_NEED_APPROVE,
  );

  // Requested already here, so that the colleagues can be in the store when the invite step opens.
  useEffect(() => {
    if (domain !== STAFF_DOMAIN) dispatch(getUsersSameDomain());
  }, [domain, dispatch]);

  // The suggested name hasn't been through `changeName`, so it must be validated here before it is
  // used.
  const goOn = (chosenPurpose: OrgSetUpType) => {
    const found = validateZuravaName(name);
    setFault(found);
    if (found) return;
    dispatch(setListUserFound({ userFound: [] }));
    const finish = (visibility: DomainVisibilitySetting) =>
      handleNextSetupZurava(name.trim(), chosenPurpose, visibility);
    if (isPopularDomain) finish(DomainVisibilitySetting.INVITE_ONLY);
    else if (isOpenToDomain) finish(DomainVisibilitySetting.VISIBLE_AUTO_APPROVE);
    else {
      // Agreeing only turns the option on. The user then continues with another press, whereas
      // declining goes on at once with approval required.
      void suggestOpenZurava(domain, {
        onPressYes: () => setIsOpenToDomain(true),
        onPressNo: () => finish(DomainVisibilitySetting.VISIBLE_NEED_APPROVE),
      });
    }
  };

  // `next` is undefined until a purpose is chosen and while the name has a known fault, so its
  // presence tells whether the user can continue.
  return {
    domain,
    isPopularDomain,
    name,
    fault,
    changeName(text: string) {
      setName(text);
      setFault(validateZuravaName(text));
    },
    purpose,
    setPurpose,
    isOpenToDomain,
    setIsOpenToDomain,
    next: purpose && !fault ? () => goOn(purpose) : undefined,
  };
}
