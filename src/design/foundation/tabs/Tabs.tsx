import {
  Children,
  type CSSProperties,
  cloneElement,
  isValidElement,
  type ReactNode,
  useState,
} from 'react'
import { Div } from '../styling/primitives'
import type { StyleProps } from '../styling/styleProps'
import { useTheme } from '../theme/ThemeProvider'
import { ScrollMenu, type ScrollMenuProps } from './ScrollMenu'
import { ShadowAsArrow } from './ShadowAsArrow'
import type { TabProps } from './Tab'
import type { StripItem } from './useScrollMenu'

export interface TabsProps<Value> {
  /** The value of the active tab. A tab without a value of its own has its position. */
  value?: Value
  onChange?: (value: Value) => void
  /** Keeps the active tab in view, and not the one last clicked. */
  revealsActiveTab?: boolean
  children?: ReactNode
  styles?: {
    root?: StyleProps
    tabsList?: Partial<Record<'innerWrapper' | 'menuWrapper' | 'menu' | 'item', CSSProperties>>
  }
  testId?: string
}

/** Draws only the row of tabs: the owner keeps the active value and draws its content. */
export function Tabs<Value = number>({
  value,
  onChange,
  revealsActiveTab,
  children,
  styles: { root, tabsList } = {},
  testId = 'tabsComponent',
}: TabsProps<Value>) {
  const { palette, shape } = useTheme()
  const tabs = Children.toArray(children)
    .filter(isValidElement<TabProps<Value | number>>)
    .map((tab, position) => {
      const tabValue = (tab.props.value ?? position) as Value
      return cloneElement(tab, {
        key: position,
        value: tabValue,
        isActive: tabValue === value,
        onChange: () => onChange?.(tabValue),
      })
    })
  const active = tabs.findIndex(({ props }) => props.isActive)

  return (
    <Div
      position="relative"
      width="100%"
      borderBottom={`1px solid ${palette.divider}`}
      overflow="hidden"
      {...root}
      testId={testId}
    >
      <Div role="tablist" display="flex" alignItems="stretch" height={shape.tabsHeight}>
        <TabStrip
          data={tabs as StripItem[]}
          {...(revealsActiveTab && { selected: String(active) })}
          innerWrapperStyle={tabsList?.innerWrapper}
          menuWrapperStyle={tabsList?.menuWrapper}
          menuStyle={tabsList?.menu}
          itemStyle={tabsList?.item}
        />
      </Div>
    </Div>
  )
}

/** A left-aligned strip with fading edges that keeps the item last clicked in view. */
export function TabStrip(props: ScrollMenuProps) {
  const [clickedKey, setClickedKey] = useState<string>()
  return (
    <ScrollMenu
      arrowLeft={<ShadowAsArrow left />}
      arrowRight={<ShadowAsArrow />}
      wrapInButtons={false}
      hideArrows
      hideSingleArrow
      scrollToSelected
      alignCenter={false}
      selected={clickedKey}
      onSelect={setClickedKey}
      {...props}
    />
  )
}
