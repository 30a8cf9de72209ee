import { memo, useEffect, useEffectEvent, useMemo, useReducer } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate, useParams } from 'react-router'
import { PriorNextTreeSelect } from '@/design/components/select/PriorNextTreeSelect'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx, type Theme } from '@/design/foundation/theme/theme'
import { flattenItems } from '@/lib/trees'
import { TRUSTS_LIVE_LIST, useDevicesByType } from '@/runtime/devices/useDevicesByType'
import { useQueryParams } from '@/runtime/hooks/useQueryParams'
import { useSteady } from '@/runtime/hooks/useSteady'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { routes } from '@/runtime/routing/routes'
import { Redirect } from '@/runtime/routing/useRedirect'
import { buildEquipmentId, parseEquipmentId } from '@/unit/devices/deviceIds'
import { isDeviceTypeName } from '@/unit/devices/deviceTypes'
import { isbdPtSelected } from '@/unit/menus/enumerations'
import { EquipmentTreeRow } from './EquipmentTreeRow'
import {
  type EquipmentRow,
  findRouteDevice,
  skipGroupOnlyRows,
  toEquipmentRows,
} from './equipmentChoice'

const { equipment } = routes.pages

/** Steps from the open device's page to the same tab of another device of its kind. */
export function EquipmentTreeSelect() {
  const { equipmentId = '' } = useParams()
  const { tree, unreadUnits, pollers } = useEquipmentTree(parseEquipmentId(equipmentId).deviceType)
  const { row, isFallback } = findRouteDevice(flattenItems(tree), equipmentId)
  const hasMoved = isFallback && row?.deviceType === 'misc'

  return (
    <>
      {pollers}
      {hasMoved && <Redirect to={equipment.showSettings(buildEquipmentId(row.id, 'misc'))} />}
      {row && !hasMoved && <DeviceSelect {...{ tree, unreadUnits }} selection={row} />}
    </>
  )
}

const DeviceSelect = memo(function DeviceSelect(props: {
  tree: EquipmentRow[]
  unreadUnits: readonly string[]
  selection: EquipmentRow
}) {
  const { tree, unreadUnits, selection } = props
  const { t } = useTranslation()
  const theme = useTheme()
  const navigate = useNavigate()
  const [, , , ...tabPath] = useLocation().pathname.split('/')
  const [, showSelectionAgain] = useReducer(() => ({}), {})

  function choose(chosen: EquipmentRow) {
    const rows = flattenItems(tree)
    const target = skipGroupOnlyRows(rows, rows.indexOf(selection), rows.indexOf(chosen))
    if (!target || target === selection) return showSelectionAgain()
    const page = equipment.show(buildEquipmentId(target.id, target.deviceType))
    void navigate(`${page}/${tabPath.at(-1) || 'status'}`)
  }

  return (
    <Slot flex={['0 1 auto', 'none']}>
      <PriorNextTreeSelect<EquipmentRow>
        testId="equipment-treeViewSelect"
        label={t('t963')}
        data={tree}
        displayKey="fullName"
        // A new record at each drawing: it takes the select back from a heading it has stepped to.
        preselectedItem={{ id: selection.id }}
        closeOnSelect
        notice={
          unreadUnits.length > 0 && (
            <Div color={theme.palette.text.primary}>
              <StaleWarning>{t('t4121', { units: unreadUnits.join(', ') })}</StaleWarning>
            </Div>
          )
        }
        onSelectItem={choose}
        rowTemplate={({ item, options }) => <EquipmentTreeRow item={item} options={options} />}
        customStyles={darkStyles(theme)}
      />
    </Slot>
  )
})

/** Keeps its identity while polls change only values: a new tree would fold the open list. */
function useEquipmentTree(deviceType: string) {
  const { pollers, groupedDevices, unreadUnits, refetchDevices } = useDevicesByType(
    isDeviceTypeName(deviceType) ? deviceType : null,
    TRUSTS_LIVE_LIST,
  )
  const tree = useSteady(useMemo(() => toEquipmentRows(groupedDevices), [groupedDevices]))

  const hasNewAddress = useQueryParams().get(isbdPtSelected) === 'true'
  const { key: navigation } = useLocation()
  const followNewAddress = useEffectEvent(async () => {
    // Not through the router, which would draw the page anew.
    history.replaceState(history.state, '', location.href.replace(/(#[^?]*)\?.*/, '$1'))
    await refetchDevices()
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each save arrives as a new navigation
  useEffect(() => {
    if (hasNewAddress) void followNewAddress()
  }, [hasNewAddress, navigation])

  return { tree, unreadUnits, pollers }
}

function darkStyles(theme: Theme) {
  const { black, common } = theme.palette
  const { headerBottomHeight, headerTopHeight } = theme.shape
  const border = `1px solid ${black[60]}`
  return {
    wrapper: {
      ml: [0, spacingPx(theme).md],
      height: [headerBottomHeight, headerTopHeight],
      width: 250,
      maxWidth: '100%',
      borderLeft: border,
      borderRight: border,
    },
    main: { bg: black[80] },
    selectContent: { width: 180, color: common.white },
    arrows: { height: '100%', px: spacingPx(theme).xs, bg: 'transparent', color: black[10] },
    options: { bg: black[80], color: common.white, maxHeight: '80vh', overflowY: 'auto' },
  } as const
}

// A name that is too long loses its start, not the device's own name at its end. The marks keep
// its characters in their order.
const Slot = styled(Div)`
  min-width: 0;

  button[aria-expanded] > [title] {
    direction: rtl;
    &::before,
    &::after {
      content: '\\200e';
    }
  }
`
