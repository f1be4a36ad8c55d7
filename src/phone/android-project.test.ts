/*
 * Reads the Android project's files as text and holds them against what the app needs, without
 * building the package.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { dependencies } from '../../package.json';

/**
 * Resolved from this file's own address, so the working directory doesn't matter.
 */
const read = (path: string) => readFileSync(new URL(`../../android/app/${path}`, import.meta.url), 'utf8');

it.each([
  ['photographs homework', '<uses-permission android:name="android.permission.CAMERA" />'],
  ['finds the phone’s camera', '<action android:name="android.media.action.IMAGE_CAPTURE" />'],
  ['leaves sign-ins and waiting work out of backups', 'android:allowBackup="false"'],
  ['…and on the phone that is left', 'android:dataExtractionRules="@xml/data_extraction_rules"'],
  ['has its own icon', 'android:icon="@mipmap/ic_launcher"'],
])('the package %s', (_, line) => {
  expect(read('src/main/AndroidManifest.xml')).toContain(line);
});

it('has every plugin that the app calls: "cap sync android" writes them down', () => {
  // The core and Android packages are left out, as they aren't plugins.
  const plugins = Object.keys(dependencies).filter((name) => /^@capacitor\/(?!core|android)/.test(name));
  const packed = [...read('capacitor.build.gradle').matchAll(/':capacitor-(.+)'/g)].map(([, name]) => name);
  // Order counts too: both files must list the plugins in the same sequence.
  expect(packed).toEqual(plugins.map((name) => name.replace('@capacitor/', '')));
});
