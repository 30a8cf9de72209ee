/*
 * Draws a card around a widget's content, with a header of title, icon and buttons when there is
 * something to put in it. A button click sends an action with the widget's id to the dashboard's
 * store, and the outcome comes back as the `isLocked` and `isMaximized` props. A
 * `DashboardProvider` is needed above the tile even if it shows no buttons, because the hook that
 * builds them reads the store.
 */
import { useTranslation } from 'react-i18next'
import { CommandBar, type CommandItem } from '../../foundation/buttons/CommandBar'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { singleLineStyles } from '../../foundation/inputs/fieldLook'
import { Card, type CardProps } from '../../foundation/layout/Card'
import { Div } from '../../foundation/styling/primitives'
import { TitleHeading } from '../../foundation/text/Headings'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { useDashboard } from './DashboardProvider'
import type { DashboardAction } from './dashboardState'

export interface DashboardTileProps extends Omit<CardProps, 'styles'> {
  /** The widget's id. */
  id?: string
  title?: string
  subTitle?: string
  icon?: string
  /** With the header, in pixels. */
  height?: number
  /** Header buttons before the tile's own. */
  farItems?: CommandItem[]
  /**
   * This flag and the next two each add a button, and leaving one out leaves out its button.
   */
  expandable?: boolean
  lockable?: boolean
  removable?: boolean
  iconTooltipExpand?: string
  iconTooltipCollapse?: string
  iconTooltipLock?: string
  iconTooltipUnlock?: string
  /**
   * Selects whether the expand button maximises or restores.
   */
  isMaximized?: boolean
  isLocked?: boolean
  /**
   * Merged part by part over the tile's defaults, so a `content.height` given here replaces the
   * computed one.
   */
  tileStyles?: CardProps['styles']
  /**
   * Shared by the card's root, the command bar, the tile's own buttons and the title's parts.
   */
  testId?: string
}

/**
 * The content's height is computed from this, and `GRIP_HEIGHT` in `Dashboard.tsx` has the same
 * value so that a finger can drag by the whole header. Change them together.
 */
const HEADER_HEIGHT = 50
const HEADER_STYLES = { p: 0, width: '100%', height: HEADER_HEIGHT, boxSizing: 'border-box' }

/** The frame that a widget's view draws around its content. */
export function DashboardTile(props: DashboardTileProps) {
  const { title, subTitle, icon, height, farItems = [], tileStyles = {}, testId } = props
  const buttons = [...farItems, ...useTileButtons(props)]
  // Far items count too, so a tile with buttons but no title still gets a header.
  const hasHeader = Boolean(title || subTitle || icon || buttons.length > 0)

  const header = hasHeader && (
    <CommandBar
      testId={testId}
      items={[{ key: 'title', onRender: () => <TileTitle {...props} /> }]}
      farItems={buttons}
      styles={{
        root: { width: '100%', height: '100%', minHeight: 0, boxShadow: 'none', zIndex: 'auto' },
        leftSide: { minWidth: 0 },
      }}
    />
  )

  // The height travels inline, or every pixel of a resize would make a new style class.
  const style = { display: 'contents', '--tile-height': height ? `${height}px` : '100%' }
  // The wrapper makes no box and only passes `--tile-height` down: 310 px with a header leaves 260
  // for the content. A height of 0 or none falls back to 100%. `styles` must follow the spread of
  // `props`, while `testIds` precedes it so that a caller's own ids win.
  return (
    <div style={style}>
      <Card
        header={header}
        testIds={{ root: testId }}
        {...props}
        styles={{
          ...tileStyles,
          root: { height: '100%', ...tileStyles.root },
          header: { ...HEADER_STYLES, ...tileStyles.header },
          content: {
            p: 0,
            height: `calc(var(--tile-height) - ${hasHeader ? HEADER_HEIGHT : 0}px)`,
            overflow: 'auto',
            ...tileStyles.content,
          },
        }}
      />
    </div>
  )
}

/**
 * `id` must name a widget in the store: the reducer throws for an unknown one when a click locks,
 * unlocks, removes or maximises.
 */
function useTileButtons({ id = '', isMaximized, isLocked, testId, ...tile }: DashboardTileProps) {
  const { t } = useTranslation()
  const [, dispatch] = useDashboard()
  const payload = { id }
  const button = (
    key: string,
    glyph: string,
    action: DashboardAction,
    text?: string,
  ): CommandItem => ({
    key,
    text,
    testId,
    iconOnly: true,
    iconProps: { glyph },
    tooltipProps: { placement: 'left' },
    styles: { root: { width: 50 } },
    onClick: () => dispatch(action),
  })

  // Restoring needs no id, since the state holds at most one full-screen widget.
  const expand = isMaximized
    ? button('expand', ICON.COLLAPSE, { type: 'REMOVE_FULLSCREEN' }, tile.iconTooltipCollapse)
    : button('expand', ICON.EXPAND, { type: 'SET_FULLSCREEN', payload }, tile.iconTooltipExpand)
  // Unlocking also makes the widget resizable, whether or not it was so before the lock.
  const lock = isLocked
    ? button('lock', ICON.LINK, { type: 'UNLOCK_LAYOUT', payload }, tile.iconTooltipUnlock)
    : button('lock', ICON.NO_LINK, { type: 'LOCK_LAYOUT', payload }, tile.iconTooltipLock)
  const remove = button('remove', ICON.TRASH, { type: 'REMOVE_LAYOUT', payload }, t('t487'))
  // Its text only names it for a screen reader.
  remove.tooltipProps = { disableToolTip: true }

  return [
    ...(tile.expandable ? [expand] : []),
    ...(tile.lockable ? [lock] : []),
    ...(tile.removable ? [remove] : []),
  ]
}

export function TileTitle({
  title,
  subTitle,
  icon,
  testId,
  titleTestId = testId,
}: DashboardTileProps & { titleTestId?: string }) {
  const theme = useTheme()
  const { palette, typography } = theme
  const { xxs, xs, sm } = spacingPx(theme)
  // The title overrides this `testId` with `titleTestId`, while the subtitle keeps it.
  const line = { testId, lineHeight: 1.25, ...singleLineStyles }
  // A flex item does not shrink below its text's width unless `minWidth` is 0, so both boxes need
  // it for a long title to give way in a narrow tile.
  return (
    <Div testId={testId} display="flex" alignItems="center" minWidth={0} pl={sm}>
      {icon && (
        <Icon
          glyph={icon}
          size={32}
          color={palette.secondary.main}
          styles={{ root: { ml: `-${xxs}`, mr: xs } }}
        />
      )}
      <Div minWidth={0}>
        {title && (
          <TitleHeading {...line} testId={titleTestId}>
            {title}
          </TitleHeading>
        )}
        {subTitle && (
          <Div {...line} fontSize={typography.pxToRem(10)} color={palette.text.secondary}>
            {subTitle}
          </Div>
        )}
      </Div>
    </Div>
  )
}
