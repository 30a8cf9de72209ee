import { expect, test } from 'vitest'
import { findBrokenPasswordRule } from './passwordRules'

test.each([
  ['', '', '1', 't3456'],
  ['Abcd-123', '', '1', 't3456'],
  ['a', 'b', '1', 't3176'],
  ['old', 'old', '1', 't3177'],
  ['x', 'x', '0', undefined],
])('%j confirmed as %j with flag %j: %s', (newPassword, confirmPassword, flag, message) => {
  const values = { password: 'old', newPassword, confirmPassword }
  expect(findBrokenPasswordRule(values, flag)).toBe(message)
})

test.each([
  ['Abcd-123', true],
  ['Abcdé123', true],
  ['Ab-1'.repeat(25), true],
  [`${'Ab-1'.repeat(25)}x`, false],
  ['Abc-123', false],
  ['abcd-123', false],
  ['ABCD-123', false],
  ['Abcd-efg', false],
  ['Abcd1234', false],
  ['Abc -123', false],
  ['Abcd-123\n', false],
])('%j is strong: %s', (newPassword, isStrong) => {
  const values = { password: 'old', newPassword, confirmPassword: newPassword }
  expect(findBrokenPasswordRule(values, '1')).toBe(isStrong ? undefined : 't3175')
})
