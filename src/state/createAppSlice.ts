import { createSlice } from '@reduxjs/toolkit';
import { setAutoFreeze } from 'immer';

// `createAppStore` freezes the state in development. In production, that would only take time.
setAutoFreeze(false);

export const createAppSlice = createSlice;
