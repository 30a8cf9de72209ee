import { useTranslation } from 'react-i18next'
import { TileTitle } from '@/design/components/dashboard/DashboardTile'
import { CommandBar, type CommandItem } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { EMPTY_VALUE } from '@/lib/text'
import { TILE_HEADER_HEIGHT } from './tileGeometry'

interface TileHeaderProps {
  title: string
  icon: string
  updatedAt: string
  isBusy: boolean
  isMaximized?: boolean
  onRefresh: () => void
  onToggleSize: () => void
}

export function TileHeader(props: TileHeaderProps) {
  const { title, icon, updatedAt, isBusy, isMaximized } = props
  const { t } = useTranslation()
  const { palette } = useTheme()

  const heading = () => (
    <TileTitle
      {...{ title, icon }}
      subTitle={`${t('t354')}: ${updatedAt || EMPTY_VALUE}`}
      titleTestId="baseTile-header"
    />
  )
  const buttons: CommandItem[] = [
    {
      ...BUTTON,
      key: 'refresh',
      text: t('t60'),
      iconProps: { glyph: ICON.REFRESH },
      disabled: isBusy,
      onClick: props.onRefresh,
    },
    {
      ...BUTTON,
      key: 'maximize',
      text: t(isMaximized ? 't3091' : 't3041'),
      iconProps: { glyph: isMaximized ? ICON.COLLAPSE : ICON.EXPAND },
      // A unit that hangs must not lock the user in.
      disabled: isBusy && !isMaximized,
      onClick: props.onToggleSize,
    },
  ]

  return (
    <CommandBar
      testId="baseTile-commandBar"
      items={[{ key: 'title', onRender: heading }]}
      farItems={buttons}
      styles={{ root: { height: TILE_HEADER_HEIGHT, boxShadow: `0 1px ${palette.divider}` } }}
    />
  )
}

const BUTTON: CommandItem = {
  iconOnly: true,
  keepsFocus: true,
  tooltipProps: { placement: 'left' },
  styles: { root: { width: 50 } },
}
