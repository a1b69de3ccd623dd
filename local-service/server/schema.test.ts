import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type DocumentNode, getOperationAST, isObjectType, validate } from 'graphql';
import { makeSchema } from './schema';

const source = join(__dirname, '../../src');
const files = readdirSync(source, { recursive: true, encoding: 'utf8' }).filter(
  (name) => name.endsWith('Operations.ts') && readFileSync(join(source, name), 'utf8').includes('gql`'),
);

const operations = files.flatMap((file) =>
  Object.entries(require(join(source, file)) as Record<string, DocumentNode>).filter(
    ([, document]) => document?.kind === 'Document' && getOperationAST(document),
  ),
);

test('the service understands everything that the app asks', () => {
  const schema = makeSchema();
  const refused = operations.flatMap(([name, document]) =>
    validate(schema, document).map(({ message }) => [name, message]),
  );
  expect(operations.length).toBeGreaterThan(80);
  expect(refused).toEqual([]);
});

test('records of the app only require fields that the schema never leaves empty', () => {
  const types = makeSchema().getTypeMap();
  const records = readFileSync(join(source, 'state/records.ts'), 'utf8');
  const required = [...records.matchAll(/^(?:export )?interface (\w+).*?^}/gms)].flatMap(([fields, name]) => {
    const type = types[name.replace(/Data$/, '')];
    if (!isObjectType(type)) return [];
    return [...fields.matchAll(/^ {2}(\w+):/gm)].map(
      ([, field]) => `${name}.${field}: ${type.getFields()[field].type}`,
    );
  });
  expect(required.length).toBeGreaterThan(10);
  // The app fills in the email address of people without an account.
  expect(required.filter((field) => !field.endsWith('!'))).toEqual(['FoundUser._id: ID']);
});
