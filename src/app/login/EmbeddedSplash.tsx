/*
 * Introduces the product on a card in front of the login form, with a button that moves on and a
 * checkbox to skip the card in future. The button just calls onLogin; the checkbox stores its
 * choice at once, under the page's host. EmbeddedLoginPage reads that choice when it mounts, so a
 * tick does not close the card on show.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ControlledCheckbox } from '@/design/foundation/inputs/Checkbox'
import { Div, Label, Span } from '@/design/foundation/styling/primitives'
import { Heading4 } from '@/design/foundation/text/Headings'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { productPageUrl } from '@/runtime/settings/addresses'
import { staticFileUrl } from '@/runtime/settings/settings'
import { FrameCard, useIsNarrowCard } from '../page-frame/FrameCard'
import { readSplashPreference, writeSplashPreference } from './splashPreference'

export function EmbeddedSplash({ onLogin }: { onLogin(): void }) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  // One switch for the whole layout: a narrow card is 350 wide, stacks its two sections and leaves
  // out the pictures; a wide one is 750 and sets them side by side.
  const isNarrow = useIsNarrowCard()
  return (
    <FrameCard
      display="flex"
      flexDirection={isNarrow ? 'column' : 'row'}
      width={isNarrow ? 350 : 750}
      style={{ gap: isNarrow ? 16 : 48 }}
    >
      <Div testId="embedded-splash-info-section" display="flex" flexDirection="column" flex="1 1 0">
        <Heading4 fontWeight="bold" style={{ textWrap: 'balance' }}>
          <Span color={palette.brand.light}>{t('t3870')}</Span> {t('t3869')}
        </Heading4>
        <Div my={3}>{t('t3871')}</Div>
        <Div>{t('t3872')}</Div>
        <Div mt={1} mb="auto" pb={3}>
          <OutsideLink href={productPageUrl}>
            {t('t3875')}
            <br />
            {t('t3876')}
          </OutsideLink>
        </Div>
        <SkipSplashCheckbox />
      </Div>
      <Div display="flex" flexDirection="column" justifyContent="space-between">
        {!isNarrow && <Pictures />}
        <Button variant="primary" block testId="embedded-splash-login-button" onClick={onLogin}>
          {t('t3874')}
        </Button>
      </Div>
    </FrameCard>
  )
}

function SkipSplashCheckbox() {
  const { t } = useTranslation()
  // The stored name runs against its meaning here: showAgain set to true is the ticked box, and
  // makes the page skip the splash. A missing preference counts as not ticked.
  const [isTicked, setTicked] = useState(
    () => readSplashPreference(location.host, 'showAgain') === true,
  )

  function flip() {
    // Both calls negate the same isTicked of this render, so the stored value and the box agree.
    // From unticked, true is stored and the box becomes ticked.
    writeSplashPreference(location.host, { showAgain: !isTicked })
    setTicked(!isTicked)
  }

  return (
    <Div display="flex" alignItems="center" py={2}>
      <ControlledCheckbox
        id="do-not-show-again"
        testId="do-not-show-again-checkbox"
        checked={isTicked}
        onChange={flip}
      />
      <Label htmlFor="do-not-show-again" pl={2} cursor="pointer">
        {t('t3873')}
      </Label>
    </Div>
  )
}

function Pictures() {
  // The outer box is positioned so that the icon can be placed relative to it. At 50 wide and 25
  // to the left, the icon sits half outside the large picture's left edge.
  return (
    <Div position="relative" display="flex" mb={3}>
      <Picture name="QyB5 to QyW image" width={360} height={260} />
      <Div position="absolute" top="40%" left="-25px">
        <Picture name="QyW launch icon" width={50} height={50} />
      </Div>
    </Div>
  )
}

function Picture({ name, ...size }: { name: string; width: number; height: number }) {
  // The name serves as both file name and alternative text, so changing it means renaming the file
  // as well. Width and height reach the image as attributes, which reserves its space before it
  // has loaded.
  return <img src={staticFileUrl(`splashscreen/${name}.png`)} alt={name} {...size} />
}
