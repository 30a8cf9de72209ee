/*
 * Draws a node of the canvas, either as the background picture or as a label with its value,
 * colours and status icons. The data decides which, and the state of a label is written to data
 * attributes that the styles below pick up. Hundreds of labels may share a canvas, so nodes and
 * icons are memoized and redraw only when their own input changes.
 */
import { type Node, type NodeProps, NodeResizer } from '@xyflow/react'
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { keyframes, styled } from '@/design/foundation/styling/styled'
import type { GraphNodeData } from '@/unit/graphics/model/graphNode'
import { getAlarmIconSvg, getDefrostIconSvg } from '../../core/viewer/statusIcons'
import { usePictureUrl } from './usePictureUrl'

type ViewProps = Pick<NodeProps<Node<GraphNodeData>>, 'data' | 'selected'>

/**
 * The order of the names must match that of the calls. Built once, the two addresses serve all
 * labels.
 */
const [DEFROST, ALARM] = [getDefrostIconSvg(), getAlarmIconSvg()].map(
  (svg) => `data:image/svg+xml;base64,${svg}`,
)

/**
 * Only data and selected are compared, so moving a node does not redraw its content. In return, a
 * change inside the same data object stays invisible: whoever alters the data must supply a new
 * object.
 */
export const GraphicNodeView = memo(
  (props: ViewProps) =>
    props.data.isBackgroundImage ? <Picture {...props} /> : <Label {...props} />,
  (a, b) => a.data === b.data && a.selected === b.selected,
)

function Picture({ data: { base64Image }, selected }: ViewProps) {
  const picture = usePictureUrl(base64Image)
  return (
    <PictureBox data-testid="graphic-background" data-selected={selected}>
      {picture && <img src={picture} alt="" draggable={false} decoding="async" />}
    </PictureBox>
  )
}

function Label({ data, selected }: ViewProps) {
  const { label, color, backgroundColor, fontSize, configurable, isNewlyAdded } = data
  // A configurable label shows no status icons; it gets the resize handles instead while it is
  // selected.
  const hasIcons = !configurable && Boolean(data.alarm || data.defrost)
  // For the state, isNewlyAdded goes before the value: a new label counts as awaited even if it
  // has a value. After that a value makes it live, and the lack of one missing.
  return (
    <>
      {configurable && selected && (
        <NodeResizer minWidth={45} minHeight={30} color="rgb(0 0 0 / 80%)" />
      )}
      <LabelBox
        data-testid="graphic-label"
        title={data.assetName}
        data-state={isNewlyAdded ? 'awaited' : data.value ? 'live' : 'missing'}
        data-selected={selected}
        style={{ color, backgroundColor, fontSize: `${fontSize}px` }}
      >
        <span>{label}</span>
        {hasIcons && (
          <StatusIcons hasAlarm={Boolean(data.alarm)} isDefrosting={Boolean(data.defrost)} />
        )}
      </LabelBox>
    </>
  )
}

/**
 * Takes plain booleans rather than the alarm itself, so a new alarm object with the same meaning
 * does not get past the memo.
 */
const StatusIcons = memo((props: { hasAlarm: boolean; isDefrosting: boolean }) => {
  const { t } = useTranslation()
  return (
    <Icons>
      {props.hasAlarm && <img src={ALARM} alt={t('t160')} />}
      {props.isDefrosting && <img src={DEFROST} alt={t('t403')} />}
    </Icons>
  )
})

/**
 * The selection is an outline because that takes no room, so the picture keeps its size. An image
 * of other proportions is cropped, not distorted.
 */
const PictureBox = styled('div')`
  height: 100%;
  &[data-selected='true'] {
    outline: 2px dashed ${({ theme }) => theme.palette.info.main};
  }
  img {
    display: block;
    width: 100%;
    height: 100%;
    object-fit: cover;
  }
`

/**
 * The order of the rules matters. Those for the states and for the selection weigh the same, so
 * the later one wins: a selected label without a reading gets its shadow back and keeps the dashed
 * outline. The ring of an awaited label stands still for 2 s, then turns in 8 steps a second.
 */
const LabelBox = styled('div')`
  display: flex;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  box-sizing: border-box;
  /* Of a resized label too: its value may not stand outside its colour. */
  min-width: max-content;
  min-height: 100%;
  padding: 0 4px;
  border-radius: 2px;
  box-shadow: 0 0 0 0.5px #000;
  opacity: 0.85;
  font-weight: 600;
  font-variant-numeric: tabular-nums;
  line-height: 1.3;
  text-align: center;
  white-space: pre;
  /* It turns only once the wait is felt: hundreds of animations would hold back the values. */
  &[data-state='awaited']::before {
    content: '';
    width: 0.8em;
    height: 0.8em;
    margin: 2px;
    border: 1.5px solid ${({ theme }) => theme.palette.divider};
    border-top-color: ${({ theme }) => theme.palette.success.main};
    border-radius: 50%;
    animation: ${keyframes`to { rotate: 1turn; }`} 1s steps(8) 2s infinite;
  }
  /* Its colours are the user's, so a label without a reading differs in form. */
  &[data-state='missing'] {
    outline: 1px dashed #000;
    box-shadow: none;
    font-style: italic;
    font-weight: 400;
  }
  &:hover,
  &[data-selected='true'] {
    opacity: 1;
  }
  &[data-selected='true'] {
    box-shadow:
      0 0 0 1px #000,
      0 2px 8px rgb(0 0 0 / 35%);
  }
  img {
    pointer-events: none;
  }
`

/**
 * The em is that of the label's own font, as the icons inherit it. Up to about 21 px of text the
 * 32 px hold, and beyond that the icons grow along.
 */
const Icons = styled('div')`
  display: flex;
  gap: 4px;
  padding-bottom: 4px;
  img {
    /* In units of the drawing: a large one has a large text, and is shown small. */
    width: max(32px, 1.5em);
    aspect-ratio: 1;
  }
`
