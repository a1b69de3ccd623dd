import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type DocumentNode, getOperationAST, validate } from 'graphql';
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
