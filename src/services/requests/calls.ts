import type { OperationVariables } from '@apollo/client';
import type { DocumentNode } from 'graphql';
import { client } from '@/services/graphqlClient';

export const query = <Data>(document: DocumentNode, variables: OperationVariables) =>
  client.query<Data>({ query: document, variables });

export const mutate = <Data>(document: DocumentNode, variables: OperationVariables) =>
  client.mutate<Data>({ mutation: document, variables });

export const answerOf = async <Data>(call: Promise<{ data?: Data | null }>) => (await call).data as Data;
