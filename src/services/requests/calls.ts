import type { OperationVariables } from '@apollo/client';
import type { DocumentNode } from 'graphql';
import { client } from '@/services/graphqlClient';
import type { OfPages } from '@/xfdf/pageSteps';

export const query = <Data>(document: DocumentNode, variables: OperationVariables = {}) =>
  client.query<Data>({ query: document, variables });

export const mutate = <Data>(document: DocumentNode, variables: OperationVariables = {}) =>
  client.mutate<Data>({ mutation: document, variables });

/** For what names pages: the answer also tells which pages are meant. */
export async function queryOfPages<Data>(document: DocumentNode, variables: OperationVariables) {
  let given: OfPages | undefined;
  const onExtensions = (extensions?: OfPages) => {
    given = extensions;
  };
  const { data } = await client.query<Data>({ query: document, variables, context: { onExtensions } });
  return { data, pageRevision: given?.pageRevision };
}

export const mutateOfPages = <Data>(document: DocumentNode, variables: OperationVariables, { pageRevision }: OfPages) =>
  client.mutate<Data>({
    mutation: document,
    variables,
    context: pageRevision === undefined ? {} : { extensions: { pageRevision } },
  });

export async function answerOf<Data>(call: Promise<{ data?: Data | null }>) {
  const { data } = await call;
  if (!data) throw new Error('The service answered without data');
  return data;
}
