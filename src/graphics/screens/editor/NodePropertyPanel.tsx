/*
 * Edits the labels selected on a canvas: which parts of them are shown, their font size and, for
 * some kinds of storage, their colors. The selection comes in as rules. Style changes go through
 * setStyle, which writes them to the rules and then asks the canvas to restyle, while the display
 * flags report through updateNodeContent. The kind of storage picks the font fields: 'vz2' and
 * 'viz' get two sizes and no colors, the others a size list and two colors.
 */
import { useTranslation } from 'react-i18next'
import { ColorPickerField } from '@/design/components/color-picker/ColorPickerField'
import { Button } from '@/design/foundation/buttons/Button'
import { Div } from '@/design/foundation/styling/primitives'
import { NodeType } from '@/unit/devices/enumerations'
import type { EditedFile } from '@/unit/graphics/files/replaceFile'
import { FONT_SIZE_OPTIONS, type GraphNodeData } from '@/unit/graphics/model/graphNode'
import type { Rule, RuleStyles } from '@/unit/graphics/model/Rules'
import { getLocalFontSizes } from '@/unit/graphics/points/localFontSizes'
import { DEFAULT_LABEL_STYLES } from '@/unit/graphics/points/pointRules'
import { DetailRow } from '../../core/viewer/DetailRow'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'
import { getNodeTypeLabelKey } from '../../core/viewer/nodeTypeLabels'
import { ColorPickerInput } from '../editing/ColorPickerInput'
import {
  DisplayFlags,
  FieldRow,
  FontSizeSelect,
  LocalFontSizes,
  PanelSection,
} from '../editing/propertyFields'
import { SidePanel } from '../editing/SidePanel'
import { getCommonStyle } from '../editing/selection'
import type { CanvasPanelProps } from '../node-graph/canvasProps'

/** Where a view is stored decides what a label of it can have. */
export type StoredAs = EditedFile['kind'] | 'cloud'

/**
 * Both font components take the same props, so the panel can choose one by storage and render it
 * in a single place.
 */
interface FontFieldsProps {
  storedAs: StoredAs
  rules: Rule[]
  setStyle: (key: keyof RuleStyles, value: string) => void
}

/**
 * Pairs of a display flag and the key of its text. Views stored as 'vz2' or 'viz' offer no address
 * flag, just as PointFacts leaves out the address row for them.
 */
const LOCAL_FLAGS = [
  ['assetName', 't3090'],
  ['parameterName', 't2254'],
  ['unit', 't3784'],
] as const
const ALL_FLAGS = [...LOCAL_FLAGS, ['address', 't57']] as const
/**
 * In each entry: the style key written to the rules, the name of the form field, the key of its
 * label.
 */
const COLOR_FIELDS = [
  ['color', 'font-color', 't3649'],
  ['backgroundColor', 'background-color', 't3650'],
] as const
const MIXED_COLOR = '#000000'
const CLOSE_ZOOM = 2

/** Shows the selected labels' point, and changes the look of all of them at once. */
export function NodePropertyPanel(props: CanvasPanelProps & { storedAs: StoredAs }) {
  const { storedAs, selectedRules: rules, selectedNodes, zoomToNodeByRule } = props
  const { t } = useTranslation()
  const { setPanelOpen } = useGraphicViewer()
  const isLocal = storedAs === 'vz2' || storedAs === 'viz'
  // Rendered below with the joined rule ids as its key, so that another selection mounts it anew.
  // The color fields take their color as a default value and could otherwise go on showing that of
  // the previous selection.
  const FontFields = isLocal ? LocalFontFields : RemoteFontFields
  // Falsy unless exactly one label is selected. The zoom button and the facts of the point depend
  // on it; otherwise a centred text takes their place.
  const onlyRule = rules.length === 1 && rules[0]
  // The section title comes from the first selected node, even when several are selected.
  const point = selectedNodes[0]?.data

  // All rules are written before the canvas is told, so a change to 50 labels costs one restyling,
  // not 50.
  function setStyle(key: keyof RuleStyles, value: string) {
    for (const rule of rules) rule.setStyles(key, value)
    props.updateNodeStyles()
  }

  const zoomButton = onlyRule && (
    <Button
      small
      variant="tertiary"
      flex="none"
      onClick={() => zoomToNodeByRule(onlyRule, CLOSE_ZOOM)}
    >
      {t('t3783')}
    </Button>
  )
  return (
    <SidePanel title={t('t2222')} onClose={() => setPanelOpen(false)} testId="node-property-panel">
      <Div flex={1} overflowY="auto">
        <PanelSection title={point?.assetName} action={zoomButton}>
          {onlyRule ? (
            <PointFacts point={point} hasAddress={!isLocal} />
          ) : (
            <Div {...CENTRED} height={storedAs === 'cloud' ? 84 : 63} fontWeight="bold">
              {t('t3782')}
            </Div>
          )}
        </PanelSection>
        <PanelSection title={t('t3089')}>
          <DisplayFlags
            rules={rules}
            flags={isLocal ? LOCAL_FLAGS : ALL_FLAGS}
            onChange={props.updateNodeContent}
          />
        </PanelSection>
        <PanelSection title={t('t3135')}>
          <FontFields key={rules.map(({ id }) => id).join()} {...{ storedAs, rules, setStyle }} />
        </PanelSection>
      </Div>
    </SidePanel>
  )
}

const CENTRED = { display: 'flex', alignItems: 'center', justifyContent: 'center' } as const

function PointFacts({ point, hasAddress }: { point?: GraphNodeData; hasAddress: boolean }) {
  const { t } = useTranslation()
  // Without a point the rows are still drawn, with undefined values.
  const { nodetype, name, assetName, host, address } = point ?? {}
  // A node of type NODETYPE_GN is shown by its own name, any other by the translated name of its
  // type.
  const parameter = nodetype === NodeType.NODETYPE_GN ? name : t(getNodeTypeLabelKey(nodetype))
  return (
    <>
      <DetailRow label={t('t2254')} value={parameter} />
      <DetailRow label={t('t3090')} value={assetName} />
      <DetailRow label={t('t136')} value={host} />
      {hasAddress && <DetailRow label={t('t57')} value={address} />}
    </>
  )
}

function LocalFontFields({ storedAs, rules, setStyle }: FontFieldsProps) {
  const isHM60A = storedAs === 'vz2'
  const [small, large] = getLocalFontSizes('nodeGraph', isHM60A)
  // The text stays paired with its size whichever way the list runs: small first for 'vz2', large
  // first for 'viz'. The array is built on each render, so reverse(), which works in place, cannot
  // flip an order left from the last one.
  const sizes = [[small, 't3625'] as const, [large, 't3626'] as const]
  return (
    <LocalFontSizes
      sizes={isHM60A ? sizes : sizes.reverse()}
      size={getCommonStyle(rules, 'fontSize')}
      onChange={(size) => setStyle('fontSize', size)}
    />
  )
}

function RemoteFontFields({ storedAs, rules, setStyle }: FontFieldsProps) {
  const { t } = useTranslation()
  const isCloud = storedAs === 'cloud'
  return (
    <FieldRow>
      <FontSizeSelect
        size={getShownSize(rules, isCloud)}
        onChange={(size) => setStyle('fontSize', size)}
      />
      {COLOR_FIELDS.map(([key, name, labelKey]) => {
        const common = getCommonStyle(rules, key)
        // undefined means that the labels differ, an empty string that they agree on having no
        // color of their own. So two labels without a color show the default, while one with and
        // one without show MIXED_COLOR.
        const shown = common === undefined ? MIXED_COLOR : common || DEFAULT_LABEL_STYLES[key]
        const field = { name, label: t(labelKey), defaultValue: shown }
        return isCloud ? (
          <ColorPickerInput key={key} {...field} onChange={(color) => setStyle(key, color)} />
        ) : (
          <ColorPickerField
            key={key}
            {...field}
            styles={{ wrapper: { width: 'auto', minWidth: 52 } }}
            // It also reports when Tab only passes it, which would paint a mixed selection black.
            onChange={(color) => color !== shown && setStyle(key, color)}
          />
        )
      })}
    </FieldRow>
  )
}

/**
 * Outside the cloud only a size from the option list is shown, so a mixed or unlisted one gives
 * undefined. For the cloud, '' and '0' both stand for the default size, any other common size is
 * shown as it is, and a mixed one stays undefined.
 */
function getShownSize(rules: Rule[], isCloud: boolean) {
  const size = getCommonStyle(rules, 'fontSize')
  if (!isCloud) return FONT_SIZE_OPTIONS.find((option) => option === size)
  return size === '' || size === '0' ? DEFAULT_LABEL_STYLES.fontSize : size
}
