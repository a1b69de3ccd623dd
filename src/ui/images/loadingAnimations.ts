/*
 * Gathers the loading animations, bundled as JSON, in one object from which callers pick by key.
 */
import loading from '@/assets/animations/loading.json';
import tavixLoading from '@/assets/animations/tavix-loading.json';
import tavixZuravaLoading from '@/assets/animations/tavix-zurava-loading.json';

export const LoadingAnimations = {
  LOADING: loading,
  TAVIX_LOADING: tavixLoading,
  TAVIX_ZURAVA_LOADING: tavixZuravaLoading,
};
