import { readFileSync } from 'node:fs';
import { Script } from 'node:vm';
import { test as base, expect } from '@playwright/test';
import { resetPhone } from '@/platform/memoryPhone';
import { startService, type TestService } from '@testing/startService';
import { filesIn } from '../../../scripts/exportApp';
import { buildFolder } from '../../../scripts/paths';
import { createPhone, type Phone } from './createPhone';

interface Walk {
  /** When the walk begins, for phone and service alike. Change it with `test.use({ now })`. */
  now: string;
  service: TestService;
  phone: Phone;
}

function readBundle(): Script {
  const [filename] = filesIn(buildFolder('android-script'), '.js');
  if (!filename) throw new Error('There is no Android bundle to run.');
  return new Script(readFileSync(filename, 'utf8'), { filename });
}

/**
 * A walk runs the Android bundle in Node, with the real router, renderer and phone variants of `src/platform`,
 * against a pretended native side and the local service. Drawing, layout and the keyboard are not tried.
 */
export const test = base.extend<Walk>({
  now: ['2026-03-11T09:30:00+03:00', { option: true }],

  async service({ now }, provide) {
    resetPhone();
    const service = startService({ now });
    await provide(service);
    expect(service.takeViolations(), 'requests outside the contract').toEqual([]);
  },

  async phone({ service }, provide) {
    const phone = createPhone(readBundle(), service);
    await provide(phone);
    phone.close();
    expect(phone.errors, 'errors on the phone').toEqual([]);
  },
});

export { expect };
