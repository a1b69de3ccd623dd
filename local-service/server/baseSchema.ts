/** What several subjects use. */
export const baseSchema = /* GraphQL */ `
  scalar JSON
  scalar Upload
  type BasicResponse { message: String statusCode: Int }
`;
