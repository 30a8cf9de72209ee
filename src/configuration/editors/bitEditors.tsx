import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ControlledCheckbox } from '@/design/foundation/inputs/Checkbox'
import { styled } from '@/design/foundation/styling/styled'
import {
  type BitGroup,
  getCheckedBits,
  getCheckListGroups,
  getPermissionGroups,
  toBitsChange,
} from '@/unit/menus/bitChoices'
import { StatusMark } from '../rows/ListEditInputAddOn'
import { ControlLine } from '../rows/rowLayout'
import type { EditorProps } from '../rows/rowTypes'
import { ValueText } from '../rows/ValueBox'
import { EditorDialog } from './EditorDialog'
import { RowButton } from './RowButton'
import { type DialogEditor, useDialogEditor } from './useDialogEditor'
import { useRereadRow } from './useRereadRow'

export function ConfigurationPermissionsEditor(props: EditorProps) {
  const { t } = useTranslation()
  const groups = getPermissionGroups(props.item)
  return (
    <BitsEditor
      {...props}
      title={t('t656')}
      groups={groups}
      width={groups.length > 3 ? 820 : 640}
    />
  )
}

export function ConfigurationCheckListEditor(props: EditorProps) {
  const { t } = useTranslation()
  const title = `${t('t902')}: ${props.item.name?.replace('*', '').trim() ?? ''}`
  return <BitsEditor {...props} title={title} groups={getCheckListGroups(props.item)} />
}

interface BitsEditorProps extends EditorProps {
  title: string
  groups: BitGroup[]
  width?: number
}

function BitsEditor(props: BitsEditorProps) {
  const { item, htmlId, isAuthorized, groups } = props
  const editor = useDialogEditor()
  const stored = getCheckedBits(item, groups)
  if (!stored) return <ValueText value={item.value} />

  return (
    <ControlLine>
      <RowButton
        id={htmlId}
        disabled={!isAuthorized || editor.status === 'writing'}
        keepsFocus={isAuthorized}
        onClick={editor.open}
      >
        {item.value}
      </RowButton>
      <StatusMark status={editor.status} />
      {editor.isOpen && <BitsDialog {...props} {...{ editor, stored }} />}
    </ControlLine>
  )
}

const UNEDITED: ReadonlyMap<number, boolean> = new Map()

function BitsDialog(props: BitsEditorProps & { editor: DialogEditor; stored: Set<number> }) {
  const { item, onSave, title, groups, width, editor, stored } = props
  const reread = useRereadRow(props)
  // The other boxes follow the row, which others may change meanwhile.
  const [edited, setEdited] = useState<ReadonlyMap<number, boolean>>(UNEDITED)
  const isChecked = (bit: number) => edited.get(bit) ?? stored.has(bit)
  const toggle = (bit: number) => setEdited(new Map(edited).set(bit, !isChecked(bit)))

  async function save() {
    await editor.save(async () => {
      const held = await reread(item, (row) => getCheckedBits(row, groups))
      const checked = [...held, ...edited.keys()].filter((bit) => edited.get(bit) ?? held.has(bit))
      return onSave(item, toBitsChange(item, new Set(checked)))
    })
    setEdited(UNEDITED)
  }

  return (
    <EditorDialog {...{ editor, title, width }} onSubmit={() => void save()}>
      <Groups $count={groups.length}>
        {groups.map(({ heading, choices }, position) => (
          <Group key={position} disabled={editor.status === 'writing'}>
            {heading && <legend>{heading}</legend>}
            {choices.map(({ label, bit }, place) => (
              <Choice key={place}>
                <ControlledCheckbox checked={isChecked(bit)} onChange={() => toggle(bit)} />
                {label}
              </Choice>
            ))}
          </Group>
        ))}
      </Groups>
    </EditorDialog>
  )
}

const Groups = styled('div')<{ $count: number }>`
  display: grid;
  grid-template-columns: repeat(${({ $count }) => Math.min($count, 4)}, minmax(0, 1fr));
  gap: ${({ theme }) => theme.spacing.md}px;

  @media (max-width: ${({ theme }) => theme.breakpoints[1]}) {
    grid-template-columns: repeat(${({ $count }) => Math.min($count, 2)}, minmax(0, 1fr));
  }
`

const Group = styled('fieldset')`
  min-width: 0;
  margin: 0;
  padding: 0;
  border: none;

  legend {
    box-sizing: border-box;
    width: 100%;
    margin-bottom: ${({ theme }) => theme.spacing.xxs}px;
    padding: 0 ${({ theme }) => theme.spacing.xs}px ${({ theme }) => theme.spacing.xs}px;
    border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
    font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  }
`

const Choice = styled('label')`
  display: grid;
  grid-template-columns: auto minmax(0, 1fr);
  align-items: center;
  gap: ${({ theme }) => theme.spacing.sm}px;
  padding: ${({ theme }) => theme.spacing.xs}px;
  overflow-wrap: anywhere;
  cursor: pointer;

  &:hover {
    background: ${({ theme }) => theme.palette.action.hover};
  }
`
