import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { DelayedSpinner } from '@/design/components/page-state/DelayedSpinner'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { useDebounce } from '@/design/foundation/hooks/useDebounce'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { isEquipmentPath } from '@/unit/menus/listRules'

/** A read that is over sooner would only make the icon blink at every poll. */
const SPINNER_DELAY_MS = 250

export function hasNote({ old, eda, name }: ConfigurationItem): boolean {
  return old === '1' && eda === '1' && Boolean(name?.includes('*'))
}

/** Says that the row's value may be out of date. */
export function NoteIcon({ item, isUpdating }: { item: ConfigurationItem; isUpdating: boolean }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { pathname } = useLocation()
  const isSlow = useDebounce(isUpdating, SPINNER_DELAY_MS) && isUpdating
  const message = t(item.online ? 't3214' : 't3298')
  const isBelow = !isEquipmentPath(pathname)

  return (
    <Place $isBelow={isBelow}>
      <Tooltip message={message} placement={isBelow ? 'bottom' : 'right'}>
        <Div
          role="img"
          aria-label={message}
          display="flex"
          alignItems="center"
          justifyContent="center"
          size={24}
          color={theme.palette.text.secondary}
        >
          {isSlow ? <DelayedSpinner /> : <Icon glyph={ICON.NOTE_IC} size={20} />}
        </Div>
      </Tooltip>
    </Place>
  )
}

/** Centred under an icon at the start of its row, half of the bubble would be cut off. */
const BUBBLE_FROM_THE_LEFT = `
  [role='tooltip'] {
    left: -8px;
    transform: none;
  }
  [role='tooltip']::after {
    left: 20px;
  }
`

const Place = styled(Div)<{ $isBelow: boolean }>`
  flex: none;
  margin-right: ${({ theme }) => theme.spacing.xxs}px;
  line-height: 0;
  ${({ $isBelow }) => $isBelow && BUBBLE_FROM_THE_LEFT}
`
