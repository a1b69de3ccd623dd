import { execFile } from 'node:child_process';
import { cp, mkdtemp, readFile, rm, symlink } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { expect, test } from '@playwright/test';

const sources = ['package.json', 'app.config.ts', 'native', 'src/assets/launch'];

const files = {
  manifest: 'android/app/src/main/AndroidManifest.xml',
  info: 'ios/Tavix/Info.plist',
  entitlements: 'ios/Tavix/Tavix.entitlements',
  podfile: 'ios/Podfile',
  podSettings: 'ios/Podfile.properties.json',
};

/** Has Expo write both native projects, aside from the sources, and reads what decides about the app's start. */
async function generateProjects(settings: Record<string, string> = {}): Promise<typeof files> {
  const folder = await mkdtemp(join(tmpdir(), 'tavix-native-'));
  try {
    for (const path of sources) await cp(path, join(folder, path), { recursive: true });
    await symlink(resolve('node_modules'), join(folder, 'node_modules'));
    await promisify(execFile)('node_modules/.bin/expo', ['prebuild', '--no-install'], {
      cwd: folder,
      env: { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1', ...settings },
    });
    const read = async ([name, path]: string[]) => [name, await readFile(join(folder, path), 'utf8')];
    return Object.fromEntries(await Promise.all(Object.entries(files).map(read)));
  } finally {
    await rm(folder, { recursive: true });
  }
}

/** The text beside a key of a property list. */
const entry = (key: string) => new RegExp(`<key>${key}</key>\\s*<string>[^<]{20,}</string>`);

test('the generated native projects hold what the app relies on', async () => {
  const { manifest, info, podfile, podSettings } = await generateProjects();

  // iOS ends an app that asks for one of these without saying why.
  for (const key of ['NSUserTrackingUsageDescription', 'NSCameraUsageDescription']) expect(info).toMatch(entry(key));
  expect(info).toContain('<string>tavix</string>');

  expect(podfile).toContain('$RNFirebaseDisableSPM = true');
  expect(podfile).toMatch(/setup_permissions\(\[\s*'Notifications'/);
  expect(JSON.parse(podSettings)).toMatchObject({ 'ios.useFrameworks': 'static' });

  expect(manifest).toContain('<data android:scheme="tavix"/>');
  for (const name of ['SYSTEM_ALERT_WINDOW', 'READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE']) {
    expect(manifest).toMatch(new RegExp(`${name}" tools:node="remove"`));
  }
});
