/*
 * Compares the values in display order, without their labels: four empty ones before the lookup
 * has finished, and the player as a fifth afterwards.
 */
import { expect, test } from 'vitest'
import { signatureFacts } from './signatureFacts'

test.each([
  [undefined, ['', '', '', '']],
  [
    { id: 7, grade: 'AUTO 9', sport: 'BASKETBALL CARDS', item: 'CARD', primarySubject: 'A. Okoye' },
    ['7', '9', 'PSA&DNA', '篮球/Basketball', 'A. Okoye'],
  ],
  [{ id: '8', item: 'BASEBALL' }, ['8', '', '', 'BASEBALL', '']],
])('%j is shown as %j', (found, values) => expect(signatureFacts(found).map(([, value]) => value)).toEqual(values))
