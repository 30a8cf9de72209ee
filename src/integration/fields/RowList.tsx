import { type ComponentType, memo, use, useCallback } from 'react'
import { flushSync } from 'react-dom'
import { useFieldArray, useFormContext } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { RowsInView } from './RowsInView'
import { IsSubmitting, useEditorParts } from './useEditor'

export interface RowProps {
  /** What the names of the row's fields begin with: "alarms.2". */
  path: string
  position: number
  onRemove: () => void
}

interface RowListProps {
  name: string
  Row: ComponentType<RowProps>
  /** With its number, the name of each row. */
  rowLabel: string
  /** Without one, the button shows only its glyph. */
  addText?: string
  newRow?: object
  mostRows?: number
  /** For a list that can be long: only the rows in view are drawn then. */
  estimatedRowHeight?: number
  /** Must keep its identity, or every row is drawn again. */
  onRemoved?: (position: number) => void
}

/** The rows of one list of the form around it, and the button that adds one. */
export function RowList(props: RowListProps) {
  const {
    name,
    Row,
    rowLabel,
    addText,
    newRow = {},
    mostRows,
    estimatedRowHeight,
    onRemoved,
  } = props
  const { t } = useTranslation()
  const { noteEdit } = useEditorParts()
  const { clearErrors } = useFormContext()
  const isSubmitting = use(IsSubmitting)
  const { fields, append, remove } = useFieldArray({ name })

  const removeRow = useCallback(
    (position: number) => {
      remove(position)
      onRemoved?.(position)
      noteEdit()
    },
    [remove, onRemoved, noteEdit],
  )

  function addRow() {
    clearErrors()
    flushSync(() => append(newRow))
    document.getElementById(`${name}.${fields.length}`)?.querySelector('input')?.focus()
    noteEdit()
  }

  const drawRow = (position: number) => (
    <ListRow key={fields[position]?.id} {...{ name, position, Row, rowLabel, removeRow }} />
  )

  return (
    <>
      {estimatedRowHeight ? (
        <RowsInView
          {...{ name, drawRow }}
          count={fields.length}
          estimatedHeight={estimatedRowHeight}
        />
      ) : (
        fields.map((_, position) => drawRow(position))
      )}
      <Button
        variant="secondary"
        small
        mt="12px"
        testId={`add-${name}`}
        aria-label={addText ? undefined : t('t4852')}
        iconProps={{ glyph: ICON.ADD }}
        disabled={isSubmitting || (mostRows !== undefined && fields.length >= mostRows)}
        onClick={addRow}
      >
        {addText}
      </Button>
    </>
  )
}

interface ListRowProps extends Pick<RowListProps, 'name' | 'Row' | 'rowLabel'> {
  position: number
  removeRow: (position: number) => void
}

const ListRow = memo(function ListRow({ name, position, Row, rowLabel, removeRow }: ListRowProps) {
  const path = `${name}.${position}`
  return (
    <RowBox
      role="group"
      aria-label={`${rowLabel} ${position + 1}`}
      id={path}
      testId={path}
      $isShaded={position % 2 === 1}
    >
      <Row path={path} position={position} onRemove={() => removeRow(position)} />
    </RowBox>
  )
})

export function RemoveButton({ onRemove }: Pick<RowProps, 'onRemove'>) {
  const { t } = useTranslation()
  return (
    <Button
      variant="tertiary"
      p="12px"
      iconProps={{ glyph: ICON.TRASH }}
      toolTip={{
        message: t('t487'),
        placement: 'left',
        styles: { root: { width: 'auto', ml: 'auto' }, bubble: { pointerEvents: 'none' } },
      }}
      // After the first click of two, the next row's button stands under the pointer.
      onClick={(event) => event.detail <= 1 && onRemove()}
    />
  )
}

const RowBox = styled(Div)<{ $isShaded: boolean }>`
  padding: 12px 8px;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  background: ${({ theme, $isShaded }) => ($isShaded ? theme.palette.grey[20] : 'none')};
`
