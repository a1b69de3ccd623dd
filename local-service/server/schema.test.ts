/*
 * Compares the schema of this service with the app's source code. The first test validates the
 * app's GraphQL documents against the schema. The second parses the app's record types with the
 * TypeScript compiler and looks for required fields that the schema may return as null.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import {
  type DocumentNode,
  type GraphQLField,
  type GraphQLOutputType,
  getNamedType,
  getOperationAST,
  isNonNullType,
  isObjectType,
  validate,
} from 'graphql';
import ts from 'typescript';
import { makeSchema } from './schema';

const source = join(__dirname, '../../src');
const files = readdirSync(source, { recursive: true, encoding: 'utf8' }).filter(
  (name) => name.endsWith('Graphql.ts') && readFileSync(join(source, name), 'utf8').includes('gql`'),
);

/**
 * Loads each module and keeps its exported documents that hold an operation, since fragments alone
 * can't be validated as requests.
 */
const operations = files.flatMap((file) =>
  Object.entries(require(join(source, file)) as Record<string, DocumentNode>).filter(
    ([, document]) => document?.kind === 'Document' && getOperationAST(document),
  ),
);

test('supports every GraphQL operation of the app', () => {
  const schema = makeSchema();
  const refused = operations.flatMap(([name, document]) =>
    validate(schema, document).map(({ message }) => [name, message]),
  );
  // Guards against passing with an empty list, for example if the files were renamed and no longer
  // found.
  expect(operations.length).toBeGreaterThan(80);
  expect(refused).toEqual([]);
});

/** Returns the fields that a type of the app requires, but the schema allows to be null, at any depth. */
function findBoldFields(
  members: ts.NodeArray<ts.TypeElement>,
  type: GraphQLOutputType | undefined,
  path: string,
): string[] {
  // Strips list and non-null wrappers, so `[User!]!` is examined as `User`. Scalars have no fields
  // to compare.
  const named = getNamedType(type);
  if (!isObjectType(named)) return [];
  return members.filter(ts.isPropertySignature).flatMap((member) => {
    const name = member.name.getText();
    const field = named.getFields()[name] as GraphQLField<unknown, unknown> | undefined;
    // Members that the schema doesn't know are skipped, as only nullability is compared.
    if (!field) return [];
    // For an array such as `{ name: string }[]`, the check goes on with the type of its items.
    const value = member.type && ts.isArrayTypeNode(member.type) ? member.type.elementType : member.type;
    const inner =
      value && ts.isTypeLiteralNode(value) ? findBoldFields(value.members, field.type, `${path}.${name}`) : [];
    // An optional or non-null field isn't reported itself, but the fields nested in it still are.
    return member.questionToken || isNonNullType(field.type) ? inner : [`${path}.${name}`, ...inner];
  });
}

test('never returns null in fields that the app requires', () => {
  const types = makeSchema().getTypeMap();
  const path = join(source, 'state/records.ts');
  // The last argument sets the parent links, which `getText` needs to find the source text.
  const records = ts.createSourceFile(path, readFileSync(path, 'utf8'), ts.ScriptTarget.Latest, true);
  const known = records.statements.filter(ts.isInterfaceDeclaration).flatMap(({ name: { text }, members }) => {
    // The app's `UserData` is looked up as `User`. Interfaces without a type of that name are left
    // out.
    const type = types[text.replace(/Data$/, '')];
    return type ? [findBoldFields(members, type as GraphQLOutputType, text)] : [];
  });
  expect(known.length).toBeGreaterThan(10);
  // The app fills in the email address of people without an account.
  expect(known.flat()).toEqual(['FoundUser._id']);
});
