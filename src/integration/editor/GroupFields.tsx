/*
 * Draws the `groups` rows of the form, each with a name and an invisible flag. Parameters point to
 * a group by its position, so a removal also runs the callback of useFollowRemoval, which rewrites
 * groupIndex in the parameters.
 */
import { useTranslation } from 'react-i18next'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { CheckField, TextField } from '../fields/BoundFields'
import { Controls, FieldLine } from '../fields/layout'
import { RemoveButton, RowList, type RowProps } from '../fields/RowList'
import { useFollowRemoval } from './references'

/**
 * Limits only the add button: with 15 rows it still works, with 16 it is disabled. Rows already in
 * the form beyond that are still listed.
 */
const MOST_GROUPS = 16

export function GroupFields() {
  const { t } = useTranslation()
  return (
    <RowList
      name="groups"
      Row={GroupRow}
      rowLabel={t('t949')}
      addText={t('t949')}
      newRow={{ name: '', invisible: false }}
      estimatedRowHeight={75}
      mostRows={MOST_GROUPS}
      onRemoved={useFollowRemoval('parameters', 'groupIndex')}
    />
  )
}

function GroupRow({ path, position, onRemove }: RowProps) {
  const { t } = useTranslation()
  return (
    <FieldLine>
      <TextField name={`${path}.name`} label={t('t76')} />
      <Controls>
        <Tooltip message={t('t3267')}>
          <CheckField name={`${path}.invisible`} label={t('t3267')} />
        </Tooltip>
        {/* Parameters without a group of their own stand in the first. */}
        {position > 0 && <RemoveButton onRemove={onRemove} />}
      </Controls>
    </FieldLine>
  )
}
