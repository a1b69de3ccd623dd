import type { OperationVariables } from '@apollo/client';
import type { DocumentNode } from 'graphql';
import { client } from '@/services/graphqlClient';

export const query = <Data>(document: DocumentNode, variables: OperationVariables = {}) =>
  client.query<Data>({ query: document, variables });

export const mutate = <Data>(document: DocumentNode, variables: OperationVariables = {}) =>
  client.mutate<Data>({ mutation: document, variables });

export async function answerOf<Data>(call: Promise<{ data?: Data | null }>) {
  const { data } = await call;
  if (!data) throw new Error('The service answered without data');
  return data;
}
