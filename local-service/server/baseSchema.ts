/** Types used by several schemas. */
export const baseSchema = /* GraphQL */ `
  scalar JSON
  scalar Upload
  type BasicResponse { message: String statusCode: Int }
`;
