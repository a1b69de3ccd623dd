import { useState } from 'react';
import { REGEX_VALIDATED_NAME } from '@/services/texts/linkPatterns';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { updateUser } from '@/state/profile/profileSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';

const MAX_NAME_LENGTH = 32;

const normalize = (name: string) => name.replace(REGEX_VALIDATED_NAME, '');

function validateUserName(name: string) {
  if (!name) return 'Username is a required field';
  return normalize(name).length > MAX_NAME_LENGTH ? 'This field must have no more than 32 characters' : undefined;
}

export function useChangeName() {
  const goBack = useGoBack();
  const dispatch = useAppDispatch();
  const { name: oldName = '' } = useAppSelector(getCurrentUser);
  const [name, setName] = useState(oldName);
  const [fault, setFault] = useState<string>();

  const change = (text: string) => {
    setName(text);
    setFault(validateUserName(text));
  };

  const save = () => {
    const found = validateUserName(name);
    setFault(found);
    if (found) return;
    if (name === oldName) goBack();
    else dispatch(updateUser({ name: normalize(name), oldName }));
  };

  return { name, fault, change, save, canSave: !!name.trim() && !fault, forgetFault: () => setFault(undefined) };
}
