import { useTranslation } from 'react-i18next'
import { DelayedSpinner } from '@/design/components/page-state/DelayedSpinner'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { styled } from '@/design/foundation/styling/styled'
import { Heading4 } from '@/design/foundation/text/Headings'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { readPageFile } from '@/runtime/settings/pageFile'
import { renderMarkdown } from './renderMarkdown'

/** One of the texts that the build lays beside the page. */
export function StaticMarkdownPage({ fileName }: { fileName: string }) {
  const { t } = useTranslation()
  const { data: html, error } = usePoll(['static text', fileName], () => fetchAsHtml(fileName), {
    freshForMs: Number.POSITIVE_INFINITY,
  })

  if (html !== undefined) {
    return (
      // The key makes each text start at its top.
      <Prose key={fileName} testId="mark-down-full-page" tabIndex={0}>
        {/* Shipped with the program: never the text of a unit or a user. */}
        <div dangerouslySetInnerHTML={{ __html: html }} />
      </Prose>
    )
  }
  return (
    <Centred>
      {error ? (
        <Heading4 testId="markDownPage-error-header">{t('t3801')}</Heading4>
      ) : (
        <DelayedSpinner />
      )}
    </Centred>
  )
}

function fetchAsHtml(fileName: string) {
  return readPageFile(fileName, async (response) => {
    const { content }: { content?: string } = await response.json()
    return renderMarkdown(content ?? '')
  })
}

const Centred = styled('div')`
  display: grid;
  place-items: center;
  height: 100%;
`

const Prose = styled('div')`
  box-sizing: border-box;
  height: 100%;
  padding: ${({ theme: { spacing } }) => `${spacing.xs}px min(${spacing.xxlg}px, 4%) ${spacing.xlg}px`};
  overflow: auto;
  background: ${({ theme }) => theme.palette.common.white};
  color: ${({ theme }) => theme.palette.text.primary};
  line-height: 1.5;
  overflow-wrap: break-word;
  ${innerFocusRing}

  p,
  li {
    max-width: 750px;
  }
  h2,
  h3,
  h4 {
    margin: 1em 0 0.4em;
    line-height: 1.25;
  }
  h2 {
    font-size: 1.6em;
  }
  h3 {
    font-size: 1.25em;
  }
  a {
    color: inherit;
    text-decoration: underline;
  }
  table {
    width: 100%;
    margin-top: 1em;
    border-collapse: collapse;
    table-layout: fixed;
    font-size: ${({ theme }) => theme.typography.fontSizeSmall};
  }
  th,
  td {
    padding: 6px 12px 6px 0;
    border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
    text-align: left;
    vertical-align: top;
  }
  th:nth-child(2) {
    width: 22%;
  }
`
