/*
 * Rebuilds the bundled web pages whose sources changed, without installing packages first.
 */
import { buildPages } from './toolbox.mjs';

await buildPages();
