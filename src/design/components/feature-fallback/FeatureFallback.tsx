import { useTranslation } from 'react-i18next'
import { keyframes } from 'styled-components'
import { styled } from '../../foundation/styling/styled'
import { Heading5 } from '../../foundation/text/Headings'

const COLOR = '#CCD3D8'
const SQUARES = [28, 38]
  .flatMap((y) => [22.5, 32.5, 42.5].map((x) => `M${x} ${y}h7v7h-7z`))
  .join('')

/** For a page that is not there: a magnifying glass that finds only a question mark. */
export function FeatureFallback() {
  const { t } = useTranslation()
  return (
    <Page>
      <Picture id="feature-fallback" viewBox="0 0 84 84" aria-hidden>
        <circle cx="36" cy="36.5" r="25" />
        <path d="M55.5 56 73 73.5" strokeWidth="7" />
        <path className="squares" d={SQUARES} fill={COLOR} stroke="none" />
        <path
          className="question"
          d="M29 30.5a7 7 0 1 1 10.6 6c-2.4 1.4-3.6 2.8-3.6 5.5M36 49.5v.1"
        />
      </Picture>
      <Heading5 as="h1">{t('t3301')}</Heading5>
    </Page>
  )
}

const squares = keyframes`
  0%, 16.67%, 100% { opacity: 1; }
  33.33%, 83.33% { opacity: 0; }
`

const questionMark = keyframes`
  0%, 33.33%, 83.33%, 100% { opacity: 0; }
  50%, 66.67% { opacity: 1; }
`

const Page = styled('div')`
  display: flex;
  flex-direction: column;
  justify-content: center;
  box-sizing: border-box;
  height: 100%;
  padding-bottom: ${({ theme }) => theme.spacing.xs}px;
  text-align: center;
`

const Picture = styled('svg')`
  width: 100%;
  min-height: 0;
  fill: none;
  stroke: ${COLOR};
  stroke-width: 4;
  stroke-linecap: round;
  .squares {
    animation: ${squares} 4s linear infinite;
  }
  .question {
    animation: ${questionMark} 4s linear infinite;
  }
`
