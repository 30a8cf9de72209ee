/*
 * Provides the selectors that stand in the bar above a list and the layout they share.
 * PlaceSelectors puts the device, group, sub-group and page selects together and turns a choice in
 * one of them into a single change that also resets what lies below it. The selects keep no state:
 * the shown option is looked up from the props, and a new choice goes out through a callback. They
 * all draw through BarItem for the place and BarSelect for the input.
 */
import { type PropsWithChildren, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { CommandBarContainer } from '@/design/foundation/buttons/CommandBar'
import { SelectInput, type SelectInputProps } from '@/design/foundation/select/SelectInput'
import type { SelectOption } from '@/design/foundation/select/selectTypes'
import { Div, type DivProps } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { ComboCode } from '@/unit/devices/enumerations'
import { getPageIndexes } from '@/unit/menus/listRules'

/** The bar above a list. On a phone its selectors stand two to a line. */
export function SelectorBar({ children }: PropsWithChildren) {
  const { palette, shape, zIndex } = useTheme()
  // The height is free to grow, since on a phone the selectors wrap to further lines. The divider
  // is an inset shadow and takes no room of its own.
  return (
    <CommandBarContainer
      testId="commandBar"
      flex="none"
      flexWrap={['wrap', 'nowrap']}
      height="auto"
      minHeight={shape.commandBarHeight + 1}
      zIndex={zIndex.selectInput}
      boxShadow={`inset 0 -1px ${palette.divider}`}
    >
      {children}
    </CommandBarContainer>
  )
}

/** One place in the bar. Without a `width` it takes what the others leave. */
export function BarItem({ width, ...props }: Omit<DivProps, 'width'> & { width?: string }) {
  const line = `1px solid ${useTheme().palette.divider}`
  // From the second breakpoint on, an item with a width starts at it and may shrink but not grow,
  // while one without shares what is left and keeps at least 100 pixels. The props come last, so a
  // caller's minWidth wins, as with the device select.
  return (
    <Div
      flex={['1 1 50%', width ? `0 1 ${width}` : '1 1 0']}
      minWidth={width ? 0 : 100}
      boxSizing="border-box"
      borderRight={line}
      borderBottom={line}
      {...props}
    />
  )
}

/** What the user has chosen above a list: groups, sub-groups and pages by their positions. */
export interface PlaceChoice {
  /**
   * All fields are optional because the same type also carries a change, where a missing field
   * means that it stays as it is.
   */
  device?: DeviceRecord
  group?: string
  subgroup?: string
  page?: string
}

interface PlaceSelectorsProps {
  choice: PlaceChoice
  /** With all that the choice resets: the next device may lack the page of the last. */
  onChange: (change: PlaceChoice) => void
  devices?: readonly DeviceRecord[]
  combo?: string
  groupnames?: readonly string[]
  subgroupnames?: readonly string[]
  multipage?: string
  isPageFullWidth?: boolean
  /** Ends the names of the group selects. */
  suffix?: string
}

/**
 * The order of reset runs device, group, sub-group, page. Choosing group '2' while sub-group '3'
 * and page '4' are shown reports group '2', sub-group '0' and page '0', and leaves the device out.
 * A group select is drawn from one name on, a sub-group select only from two, so a caller that
 * wants no group select must pass an empty list.
 */
export function PlaceSelectors(props: PlaceSelectorsProps) {
  const { choice, onChange, groupnames = [], subgroupnames = [], multipage, suffix = '' } = props
  return (
    <>
      <ConfigurationDeviceSelect
        devices={props.devices ?? []}
        combo={props.combo}
        selectedDevice={choice.device}
        onDeviceChange={(device) => onChange({ device, group: '0', subgroup: '0', page: '0' })}
      />
      {groupnames.length > 0 && (
        <ConfigurationGroupSelect
          name={`deviceGroup${suffix}`}
          menugroups={groupnames}
          selectedValue={choice.group}
          onChange={(group) => onChange({ group, subgroup: '0', page: '0' })}
        />
      )}
      {subgroupnames.length > 1 && (
        <ConfigurationGroupSelect
          name={`deviceSubgroup${suffix}`}
          menugroups={subgroupnames}
          selectedValue={choice.subgroup}
          onChange={(subgroup) => onChange({ subgroup, page: '0' })}
        />
      )}
      {Number(multipage) > 0 && (
        <ConfigurationPageSelect
          multipage={multipage}
          selectedPage={choice.page}
          onPageChange={(page) => onChange({ page })}
          isFullWidth={props.isPageFullWidth}
        />
      )}
    </>
  )
}

export function ConfigurationDeviceSelect({
  devices,
  selectedDevice,
  onDeviceChange,
  combo,
}: {
  devices: readonly DeviceRecord[]
  selectedDevice: DeviceRecord | undefined
  onDeviceChange: (device: DeviceRecord) => void
  combo?: string
}) {
  const { t } = useTranslation()
  // Without a chosen device the select stays away, even when there are devices to choose from.
  if (!selectedDevice || devices.length === 0) return null

  const label = t(combo === ComboCode.COMBO_SCHEDS ? 't420' : 't963')
  // Each option carries its whole record, so that a choice can hand on the device and not just the
  // key.
  const options = devices.map((device) => ({
    label: device.name ?? '',
    value: getDeviceOptionKey(device),
    device,
  }))
  // The match goes by key and not by object, because the chosen record need not be the same object
  // as the one in the list. If no key matches, the select shows nothing.
  const selectedKey = getDeviceOptionKey(selectedDevice)
  return (
    <BarItem width="25%" minWidth={[0, 160, 240]} testId="deviceSelect-commandBarItem">
      <BarSelect
        name="device"
        testId={`configuration-menu-${label.toLowerCase()}-selectInput`}
        {...{ label, options }}
        shown={options.find(({ value }) => value === selectedKey)}
        onChoose={({ device }) => onDeviceChange(device)}
      />
    </BarItem>
  )
}

/**
 * Missing parts count as 0, so a record with addr 5, arg1 2 and nothing else gives "5|2|0|0|0|0|0"
 * and equals one that spells out the zeros. Devices that differ in none of these seven parts
 * cannot be told apart here.
 */
function getDeviceOptionKey({ addr, arg1, arg2, arg3, arg4, bpidx, comboindex }: DeviceRecord) {
  return [addr, arg1, arg2, arg3, arg4, bpidx, comboindex].map((part) => part ?? 0).join('|')
}

export function ConfigurationGroupSelect({
  name = 'deviceGroup',
  menugroups = [],
  selectedValue,
  onChange,
}: {
  name?: string
  menugroups?: readonly string[]
  /** A position, as is the argument of `onChange`. */
  selectedValue: string | undefined
  onChange: (position: string) => void
}) {
  const { t } = useTranslation()
  // The position serves as value, so two groups of the same name remain separate choices.
  const options = menugroups.map((label, position) => ({ label, value: String(position) }))
  // A missing or out-of-range position falls back to the first group, as Number(undefined) is NaN
  // and finds no option.
  return (
    <BarItem width="50%" testId={`${name}-commandBarItem`}>
      <BarSelect
        testId="configuration-device-group-selectInput"
        label={t('t949')}
        {...{ name, options }}
        shown={options[Number(selectedValue)] ?? options[0]}
        onChoose={({ value }) => onChange(value)}
      />
    </BarItem>
  )
}

export function ConfigurationPageSelect({
  multipage,
  selectedPage,
  onPageChange,
  isFullWidth = false,
}: {
  multipage: string | undefined
  selectedPage: string | undefined
  onPageChange: (page: string) => void
  isFullWidth?: boolean
}) {
  const { t } = useTranslation()
  // Labels count from 1. The shown page is found by its position among the options, whereas a
  // choice reports the option's value, so the two agree only as long as the values are the
  // positions '0', '1' and so on.
  const options = getPageIndexes(Number.parseInt(multipage ?? '', 10)).map((value, index) => ({
    label: String(index + 1),
    value,
  }))
  return (
    <BarItem width={isFullWidth ? undefined : '20%'}>
      <BarSelect
        name="pageSelect"
        testId="configuration-page-selectInput"
        label={t('t282')}
        options={options}
        shown={options[Number(selectedPage)] ?? options[0]}
        onChoose={({ value }) => onPageChange(value)}
      />
    </BarItem>
  )
}

/** A select without a frame of its own. Choosing what is shown already changes nothing. */
export function BarSelect<Option extends SelectOption<string>>({
  shown,
  onChoose,
  ...props
}: SelectInputProps<Option> & { shown: Option | undefined; onChoose: (option: Option) => void }) {
  // With nothing to show the value is null rather than undefined, which keeps the input
  // controlled. A cleared select reports null and is ignored, and options are compared by value,
  // since they are built anew on each render.
  return (
    <SelectInput<Option>
      // The two columns of a device's settings hold selects of the same name.
      inputId={useId()}
      value={shown ?? null}
      onChange={(option) => option && option.value !== shown?.value && onChoose(option)}
      styles={FRAMELESS}
      {...props}
    />
  )
}

const FRAMELESS = {
  root: { m: 0 },
  input: { borderColor: 'transparent', borderRadius: 0, boxShadow: 'none' },
}
