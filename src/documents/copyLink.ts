/*
 * Copies a document's share link and reports the outcome in a toast, chosen by what `copyText`
 * resolves to.
 */
import { copyText } from '@/platform/clipboard';
import { ToastService } from '@/services/dialogs/toastService';
import { getShareLink } from './documentUrls';

export async function copyLink(documentId: string) {
  if (await copyText(getShareLink(documentId))) ToastService.success({ msg: 'Link copied!' });
  else ToastService.error({ msg: 'The link could not be copied' });
}
