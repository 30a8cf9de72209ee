import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { TitleHeading } from '@/design/foundation/text/Headings'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { webAppUrl } from '@/runtime/settings/settings'
import { EmbeddedPageFrame } from '../page-frame/EmbeddedPageFrame'

/** For a user who came only to accept the unit's certificate: leads back to the web application. */
export function EmbeddedRedirect() {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const [timeLeft, setTimeLeft] = useState(5)

  useEffect(() => {
    const tick = () => (timeLeft > 0 ? setTimeLeft(timeLeft - 1) : location.assign(webAppUrl))
    const timer = setTimeout(tick, 1000)
    return () => clearTimeout(timer)
  }, [timeLeft])

  return (
    <EmbeddedPageFrame>
      <Panel>
        <Icon glyph={ICON.CHECK_CIRCLE} size={128} color={palette.success.main} />
        <TitleHeading>{t('t3795')}</TitleHeading>
        <Div>{t('t3796')}</Div>
        <Div>{t('t3797', { timeLeft })}</Div>
      </Panel>
    </EmbeddedPageFrame>
  )
}

const Panel = styled(Div).attrs(({ theme }) => ({
  ...bodyText(theme),
  bg: theme.palette.common.white,
  borderRadius: theme.shape.borderRadius,
  mx: 3,
  p: 4,
}))`
  display: grid;
  justify-items: center;
  gap: ${({ theme }) => theme.spacing.sm}px;
  text-align: center;
`
