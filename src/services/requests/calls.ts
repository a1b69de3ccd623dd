/*
 * Wraps the Apollo client so that callers pass just a document and its variables. Two of the
 * functions also carry a page revision, which travels in the request context and not among the
 * variables: the query collects it through a callback, the mutation hands it over as an extension.
 */
import type { ErrorPolicy, OperationVariables } from '@apollo/client';
import type { DocumentNode } from 'graphql';
import { client } from '@/services/graphql/graphqlClient';
import type { AtPageRevision } from '@/xfdf/pageSteps';

export const query = <Data>(document: DocumentNode, variables: OperationVariables = {}) =>
  client.query<Data>({ query: document, variables });

export const mutate = <Data>(document: DocumentNode, variables: OperationVariables = {}) =>
  client.mutate<Data>({ mutation: document, variables });

/** For queries whose result contains page numbers. Also returns the page revision that they refer to. */
export async function queryAtPageRevision<Data>(
  document: DocumentNode,
  variables: OperationVariables,
  errorPolicy?: ErrorPolicy,
) {
  let given: AtPageRevision | undefined;
  const onExtensions = (extensions?: AtPageRevision) => {
    given = extensions;
  };
  const { data, error } = await client.query<Data>({
    query: document,
    variables,
    errorPolicy,
    context: { onExtensions },
  });
  // The revision is undefined if `onExtensions` was never called or got no extensions.
  return { data, error, pageRevision: given?.pageRevision };
}

/**
 * The revision is compared with undefined, so 0 is still sent.
 */
export const mutateAtPageRevision = <Data>(
  document: DocumentNode,
  variables: OperationVariables,
  { pageRevision }: AtPageRevision,
) =>
  client.mutate<Data>({
    mutation: document,
    variables,
    context: pageRevision === undefined ? {} : { extensions: { pageRevision } },
  });

/**
 * A rejected call passes through unchanged, while null or missing data becomes an error, so
 * callers needn't check the result.
 */
export async function requireData<Data>(call: Promise<{ data?: Data | null }>) {
  const { data } = await call;
  if (!data) throw new Error('The service answered without data');
  return data;
}
