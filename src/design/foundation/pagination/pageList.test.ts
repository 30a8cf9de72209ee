import { expect, test } from 'vitest'
import { pageList } from './pageList'

test.each([
  { current: 1, count: 9, shown: '1 2 3 4 5 6 7 8 9' },
  { current: 1, count: 10, shown: '1 2 3 4 5 jumpNext 10' },
  { current: 4, count: 20, shown: '1 2 3 4 5 6 jumpNext 20' },
  { current: 5, count: 20, shown: '1 jumpPrev 3 4 5 6 7 jumpNext 20' },
  { current: 18, count: 20, shown: '1 jumpPrev 16 17 18 19 20' },
  { current: 3, count: 20, less: true, shown: '1 2 3 4 jumpNext 20' },
  { current: 18, count: 20, less: true, shown: '1 jumpPrev 17 18 19 20' },
])('page $current of $count shows $shown', ({ current, count, less, shown }) => {
  expect(pageList(current, count, less).join(' ')).toBe(shown)
})
