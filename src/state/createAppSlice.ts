import { createSlice } from '@reduxjs/toolkit';
import { setAutoFreeze } from 'immer';

// Immer's auto-freeze is off: some callers modify records from the state, and freezing would traverse every list on
// every change.
setAutoFreeze(false);

export const createAppSlice = createSlice;
