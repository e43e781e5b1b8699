import { expect, test } from 'vitest'
import { isDeliveryPhone } from './deliveryPhone'

test.each([
  ['13812345678', true],
  ['+8613812345678', true],
  ['008619912345678', true],
  ['85251234567', true],
  ['85361234567', true],
  ['886912345678', true],
  ['0912345678', true],
  ['12812345678', false],
  ['8613812345678', false],
  ['138 1234 5678', false],
  ['138123456789', false],
  ['', false],
])('%j is accepted for a parcel: %s', (phone, expected) => expect(isDeliveryPhone(phone)).toBe(expected))
