/*
 * Leaves a breadcrumb for each GraphQL result or failure that passes through the link. `tap` only
 * observes, so the response reaches the caller unchanged.
 */
import { ApolloLink } from '@apollo/client';
import { tap } from 'rxjs';
import { PublicKey } from '@/platform/settings/configuration';
import { errorReporter } from '@/platform/telemetry/errorReporter';
import { maskSecrets } from '@/platform/telemetry/maskSecrets';

/**
 * Names of variables whose values must not reach the error reports. A new variable that carries a
 * credential belongs here too.
 */
const CREDENTIALS = ['code', 'token', 'invitationToken', 'credentialId', 'accessToken'];

function leaveBreadcrumb({ operationName, operationType, query, variables }: ApolloLink.Operation, error?: unknown) {
  errorReporter.addBreadcrumb({
    type: 'query',
    category: `graphql.${operationType}`,
    message: operationName,
    data: {
      url: PublicKey().GRAPHQL_URL,
      query: query.loc?.source.body,
      variables: maskSecrets(variables, CREDENTIALS),
      error: error ? String(error) : undefined,
    },
  });
}

export const breadcrumbLink = new ApolloLink((operation, forward) =>
  forward(operation).pipe(
    tap({
      // GraphQL errors arrive inside a normal result, so their first message is taken from there;
      // `error` covers requests that fail as a whole.
      next: ({ errors }) => leaveBreadcrumb(operation, errors?.[0]?.message),
      error: (error) => leaveBreadcrumb(operation, error),
    }),
  ),
);
