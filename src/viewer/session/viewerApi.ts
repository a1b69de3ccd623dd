/*
 * Wraps the viewer's GraphQL operations in typed functions that take plain arguments. Reading
 * annotations returns the page revision along with them, and storing bookmarks sends one, because
 * both refer to page numbers that other users can change. The two upload functions unwrap the
 * response, so callers get the signed URLs directly.
 */
import { mutate, mutateAtPageRevision, query, queryAtPageRevision, requireData } from '@/services/requests/calls';
import type { BasicResponse } from '@/state/records';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import * as operations from './viewerGraphql';

export interface ImageUploadUrls {
  remoteId: string;
  putSignedUrl: string;
  /**
   * Address for reading the image after the upload. For a signature, it becomes the `presignedUrl`
   * in the user's list.
   */
  getSignedUrl: string;
  /** Only for signatures. */
  encodeSignatureData?: string;
}

/** Leaves out unreadable annotations, so that the document opens with the others. */
export async function getNewAnnotationsByDocumentIdApi(documentId: string) {
  const { data, error, pageRevision } = await queryAtPageRevision<{
    getAnnotations?: AnnotationItem[];
  }>(operations.GET_ANNOTATIONS, { documentId }, 'all');
  const given = data?.getAnnotations;
  // An error that comes with a list is tolerated. Without a list it is thrown, so a failed request
  // isn't taken for a document without annotations.
  if (error && !given) throw error;
  // Null entries, and those without an ID or XFDF, become empty arrays, which `flatMap` drops: [a,
  // null, b] gives [a, b].
  return { annotations: (given ?? []).flatMap((item) => (item?.annotationId && item.xfdf ? item : [])), pageRevision };
}

export const updateBookmarksApi = ({
  bookmarks,
  documentId,
  pageRevision,
}: AtPageRevision & { bookmarks: { page: number; message: string }[]; documentId: string }) =>
  mutateAtPageRevision<{ updateBookmarks: BasicResponse }>(
    operations.UPDATE_BOOKMARKS,
    { input: { bookmarks, documentId } },
    { pageRevision },
  );

export const getPresignedUrlForDocumentImage = async (input: { documentId: string; mimeType: string }) =>
  (
    await requireData(
      query<{ getPresignedUrlForDocumentImage: ImageUploadUrls }>(operations.GET_PRESIGNED_URL_FOR_IMAGE, { input }),
    )
  ).getPresignedUrlForDocumentImage;

export const getPresignedUrlForSignature = async (fileType: string) =>
  (
    await requireData(
      query<{ getCreatedSignaturePresignedUrl: ImageUploadUrls }>(operations.GET_SIGNED_URL_FOR_SIGNATURE, {
        fileType,
      }),
    )
  ).getCreatedSignaturePresignedUrl;

/**
 * `input` is typed as a plain object, so the compiler doesn't compare its fields with the GraphQL
 * input type.
 */
export const confirmUpdatingAnnotationOfAnotherApi = (input: object) =>
  mutate<{ confirmUpdatingAnnotOfAnother: BasicResponse }>(operations.CONFIRM_UPDATING_ANNOT_OF_ANOTHER, { input });
