import { createSlice } from '@reduxjs/toolkit';
import { setAutoFreeze } from 'immer';

// No auto-freeze: some callers modify records from the state, and freezing would traverse every changed list.
setAutoFreeze(false);

export const createAppSlice = createSlice;
