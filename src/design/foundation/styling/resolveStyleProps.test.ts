import { expect, test } from 'vitest'
import { defaultTheme } from '../theme/theme'
import { resolveStyleProps } from './resolveStyleProps'
import type { StyleProps } from './styleProps'

test.each<[StyleProps, string]>([
  [{ mt: 8, mb: 9, p: '2px' }, 'margin-top:512px;margin-bottom:9px;padding:2px;'],
  [{ mx: 2, top: 1 }, 'margin-left:8px;margin-right:8px;top:4px;'],
  [{ mt: -2, ml: -112, left: -2 }, 'margin-top:-8px;margin-left:-112px;left:-2px;'],
  [{ width: 0.5, height: 1 }, 'width:50%;height:1px;'],
  [{ size: 24, fontSize: 1 }, 'width:24px;height:24px;font-size:14px;'],
  [{ lineHeight: 1.25, flex: 1, borderRadius: 2 }, 'line-height:1.25;flex:1;border-radius:2px;'],
  [{ boxShadow: 0, bg: 'red', color: undefined }, 'box-shadow:none;background-color:red;'],
  [{ width: [null, '50%'] }, 'from 499px width:50%;'],
  [{ m: [1, null, null, null, 2, 3], p: 0 }, 'margin:4px; from 1200px margin:8px; padding:0px;'],
])('%j', (properties, rules) => {
  const blocks = resolveStyleProps(Object.entries(properties), defaultTheme)
  const texts = blocks.map(({ from, declarations }) => (from ? `from ${from} ` : '') + declarations)
  expect(texts.join(' ')).toBe(rules)
})
