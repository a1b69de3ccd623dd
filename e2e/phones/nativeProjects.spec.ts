import { execFile } from 'node:child_process';
import { cp, mkdtemp, readFile, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { expect, test } from '@playwright/test';
import { XML } from 'expo/config-plugins';
import { type IntentFilter, isClaimed } from './linkFilters';
import { serviceSettings } from './serviceSettings';

const run = promisify(execFile);

const sources = ['package.json', 'app.config.ts', 'react-native.config.js', 'native', 'src/assets/launch'];

const files = {
  manifest: 'android/app/src/main/AndroidManifest.xml',
  info: 'ios/Tavix/Info.plist',
  entitlements: 'ios/Tavix/Tavix.entitlements',
  podfile: 'ios/Podfile',
  podSettings: 'ios/Podfile.properties.json',
  modules: 'android/settings.gradle',
  appBuild: 'android/app/build.gradle',
  activity: 'android/app/src/main/java/com/tavix/mobile/MainActivity.kt',
  intents: 'android/app/src/main/java/com/tavix/mobile/IncomingActivity.kt',
  texts: 'android/app/src/main/res/values/strings.xml',
  shareExtension: 'ios/expo-sharing-extension/Info.plist',
  sharePrivacy: 'ios/expo-sharing-extension/PrivacyInfo.xcprivacy',
  appDelegate: 'ios/Tavix/AppDelegate.swift',
  xcode: 'ios/Tavix.xcodeproj/project.pbxproj',
};

// Generating the projects can take long on a busy machine.
test.describe.configure({ timeout: 120_000 });

/** Without the last one, Expo starts npm several times to look for a faster image converter. */
const quietExpo = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1', EXPO_IMAGE_UTILS_NO_SHARP: '1' };

const runIn = (cwd: string, program: string, args: string[], settings = {}) =>
  run(program, args, { cwd, env: { ...process.env, ...quietExpo, ...settings } });

/**
 * Generates both native projects in a temporary folder and returns the files that matter for the app's start. `envFile`
 * is the content of .env. `inspect` runs before the folder is removed.
 */
async function generateProjects(
  settings = {},
  envFile = '',
  inspect?: (folder: string) => Promise<void>,
): Promise<Record<keyof typeof files, string>> {
  const folder = await mkdtemp(join(tmpdir(), 'tavix-native-'));
  try {
    for (const path of sources) await cp(path, join(folder, path), { recursive: true });
    await symlink(resolve('node_modules'), join(folder, 'node_modules'));
    await writeFile(join(folder, '.env'), envFile);
    await runIn(folder, 'node_modules/.bin/expo', ['prebuild', '--no-install'], settings);
    await inspect?.(folder);
    const read = async ([name, path]: string[]) => [name, await readFile(join(folder, path), 'utf8')];
    return Object.fromEntries(await Promise.all(Object.entries(files).map(read)));
  } finally {
    await rm(folder, { recursive: true });
  }
}

/** Matches a key in a property list with a text of at least 20 characters. */
const entry = (key: string) => new RegExp(`<key>${key}</key>\\s*<string>[^<]{20,}</string>`);

const usageTexts = [
  'NSUserTrackingUsageDescription',
  'NSCameraUsageDescription',
  'NSPhotoLibraryUsageDescription',
  'NSPhotoLibraryAddUsageDescription',
];

test('the generated native projects contain all settings that the app needs', async () => {
  const { manifest, info, podfile, podSettings, modules, ...others } = await generateProjects();

  // iOS kills apps that request one of these permissions without an explanation.
  for (const key of usageTexts) expect(info).toMatch(entry(key));
  expect(info).toContain('<string>tavix</string>');
  // File types that other apps can share with this one.
  expect(info).toContain('com.adobe.pdf');
  expect(manifest).toContain('android.intent.action.SEND');
  expect(others.activity).toContain('class MainActivity : IncomingActivity()');
  expect(others.intents).toContain('abstract class IncomingActivity : ReactActivity()');
  // The activity, and with it the open document, must survive these changes.
  expect(manifest).toMatch(/configChanges="[^"]*orientation[^"]*\|fontScale\|density\|locale\|layoutDirection"/);
  expect(manifest).toContain('android:allowBackup="false"');
  expect(others.appDelegate).toMatch(
    / {4}excludeFilesFromBackup\(\)\n {4}return super[\s\S]*func excludeFilesFromBackup\(\)/,
  );
  expect(others.texts).toMatch(/"share_into_scheme"[^>]*>tavix</);
  expect(others.shareExtension).toMatch(/MainTargetUrlScheme<\/key>\s*<string>tavix</);
  expect(others.shareExtension).toMatch(/CFBundleDisplayName<\/key>\s*<string>Tavix</);

  // iOS 27 terminates apps without a scene.
  expect(info).toMatch(/UISceneDelegateClassName<\/key>\s*<string>EXExpoAppSceneDelegate</);
  expect(others.appDelegate).toContain('ExpoReactNativeFactoryProvider');
  expect(others.appDelegate).not.toContain('startReactNative');

  // The App Store rejects an app or extension that reads shared settings or the dates of files without giving a reason.
  expect(others.sharePrivacy).toMatch(/1C8F\.1[\s\S]*C617\.1/);
  const resources = others.xcode.match(/isa = PBXResourcesBuildPhase;[^}]*/g);
  expect(resources).toHaveLength(2);
  for (const phase of resources ?? []) expect(phase).toContain('PrivacyInfo.xcprivacy in Resources');

  // Without this setting, text would be white on white in dark mode.
  expect(others.texts).toMatch(/"expo_system_ui_user_interface_style"[^>]*>light</);

  expect(podfile).toMatch(/setup_permissions\(\[\s*'Notifications'/);
  expect(JSON.parse(podSettings)).not.toHaveProperty(['ios.useFrameworks']);

  expect(manifest).toContain('<data android:scheme="tavix"/>');
  for (const name of ['CAMERA', 'SYSTEM_ALERT_WINDOW', 'READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE']) {
    expect(manifest).toMatch(new RegExp(`${name}" tools:node="remove"`));
  }

  // The app would crash at the start if a native package were linked without its settings.
  for (const file of [podfile, modules]) expect(file).toMatch(/exclude.*react-native-fbsdk-next/);
  expect(info + manifest).not.toMatch(/facebook|firebase/i);
  // With either of them, developers couldn't sign the app without a paid Apple account.
  expect(others.entitlements).not.toMatch(/aps-environment|associated-domains/);
});

test('a build with outside services contains their native settings', async () => {
  const { manifest, info, entitlements, podfile, podSettings, appBuild, appDelegate } =
    await generateProjects(serviceSettings);
  expect(podfile).toContain('$RNFirebaseDisableSPM = true');
  expect(JSON.parse(podSettings)).toMatchObject({ 'ios.useFrameworks': 'static' });
  expect(podfile).toContain('use_expo_modules!(exclude: [])');
  expect(appBuild).toContain("apply plugin: 'com.google.firebase.crashlytics'");
  expect(manifest).toContain('com.facebook.sdk.ApplicationId');
  expect(manifest).toContain('@drawable/notification_icon');
  expect(manifest).toMatch(/ReactNativeFirebaseMessagingService" tools:node="remove"/);
  expect(entitlements).toContain('aps-environment');
  expect(entitlements).toContain('applinks:tavix.links.example');
  expect(manifest).toContain('android:host="tavix.links.example"');
  // Braze needs the message that started the app.
  expect(info).toMatch(/UISceneDelegateClassName<\/key>\s*<string>SceneDelegate</);
  expect(appDelegate).toContain('class SceneDelegate: ExpoAppSceneDelegate');
  // URL scheme of the redirect after signing in with Google.
  expect(info).toContain('<string>com.googleusercontent.apps.1-a</string>');
});

const release = {
  EXPO_PUBLIC_ENV: 'production',
  EXPO_PUBLIC_SERVICE: 'https://tavix.example',
  TAVIX_SECRET_STORAGE_KEY: 'a-key-of-25-characters-01',
  GOOGLE_SERVICES_JSON: serviceSettings.GOOGLE_SERVICES_JSON,
  GOOGLE_SERVICES_PLIST: serviceSettings.GOOGLE_SERVICES_PLIST,
};

const opened = [
  '',
  '?token=a.b.c',
  'viewer/1',
  'zurava/1/documents/team/2',
  'notifications/requests',
  'open-form?id=1',
];
const leftToBrowser = ['identity/authorize?state=1', 'pages/help', 'reset-password?token=1', 'zurava/1/settings'];

test("a release opens only the app's links, and rejects settings that changed since the prebuild", async () => {
  const lines = Object.entries(release).map((entry) => entry.join('='));
  const { manifest } = await generateProjects({}, lines.join('\n'), async (folder) => {
    // Gradle and Xcode run this script to read the settings again. Only Xcode sets PODS_ROOT.
    const target = join(folder, 'android');
    const script = ['node_modules/expo-constants/scripts/getAppConfig.js', target, target];
    const gradle = () => runIn(folder, process.execPath, script);
    const xcode = () => runIn(folder, process.execPath, script, { PODS_ROOT: 'ios/Pods' });
    await gradle();
    await xcode();
    expect(await readFile(join(target, 'app.config'), 'utf8')).toContain(release.TAVIX_SECRET_STORAGE_KEY);
    const linking = ['node_modules/.bin/expo-modules-autolinking', 'react-native-config', '--json', '-p', 'android'];
    expect((await runIn(folder, process.execPath, linking)).stdout).toContain('@react-native-firebase/app');

    await rm(join(folder, '.env'));
    for (const read of [gradle, xcode]) await expect(read()).rejects.toThrow('other settings than "expo prebuild" had');
  });

  // biome-ignore lint/suspicious/noExplicitAny: parsed XML
  const [{ activity }] = ((await XML.parseXMLAsync(manifest)) as any).manifest.application;
  const filters: IntentFilter[] = activity[0]['intent-filter'];
  const isOpened = (path: string) => isClaimed(filters, `https://tavix.example/${path}`);
  expect([...opened, ...leftToBrowser].filter(isOpened)).toEqual(opened);
});

test('session replay is never linked into a production build', async () => {
  const env = { ...process.env, ...serviceSettings, EXPO_PUBLIC_ENV: 'production' };
  const { stdout } = await run(
    process.execPath,
    ['-p', 'String(require("./native/outsideServices").unlinkedPackages)'],
    {
      env,
    },
  );
  expect(stdout.trim()).toBe('@logrocket/react-native');
});
