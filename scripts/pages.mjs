import { buildPages } from './toolbox.mjs';

buildPages();
