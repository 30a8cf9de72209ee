import { expect, test } from 'vitest'
import { renderMarkdown } from './renderMarkdown'

const OUTSIDE = 'target="_blank" rel="noreferrer"'

test('the highest heading of a text is below that of the page', () => {
  expect(renderMarkdown('# Version 5\n## New')).toBe('<h2>Version 5</h2>\n<h3>New</h3>\n')
})

test.each([
  ['name@1.2.3', 'name@1.2.3'],
  ['@scope/name@1.2.3-beta.4', '@scope/name@1.2.3-beta.4'],
  ['ssh://git@example.com/name', 'ssh://git@example.com/name'],
  ['https://example.com/a', `<a ${OUTSIDE} href="https://example.com/a">https://example.com/a</a>`],
  ['[Write](mailto:a@example.com)', `<a ${OUTSIDE} href="mailto:a@example.com">Write</a>`],
])('the cell %s', (text, html) => {
  expect(renderMarkdown(`| Module |\n|---|\n| ${text} |`)).toContain(`<td>${html}</td>`)
})
