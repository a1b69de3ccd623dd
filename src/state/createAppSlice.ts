import { createSlice } from '@reduxjs/toolkit';
import { setAutoFreeze } from 'immer';

// Callers merge into records that they took from the state, and freezing would walk every list at every change.
setAutoFreeze(false);

export const createAppSlice = createSlice;
