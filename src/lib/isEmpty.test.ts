import { expect, test } from 'vitest'
import { isEmpty } from './isEmpty'

test('blank things are empty, but zero and false are values', () => {
  const empty = [undefined, null, '', '   ', [], {}]
  const filled = [0, false, ' a ', [0], { a: undefined }]
  expect([...empty, ...filled].filter(isEmpty)).toEqual(empty)
})
