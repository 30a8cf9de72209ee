/*
 * Lets the user pick how many suction groups a pack has, and asks first when the number goes down.
 * A choice runs through choose, which either edits the rows at once or parks the number in
 * lowerCount. While lowerCount is set the warning dialog is mounted, and its confirmation makes
 * the edit.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { useNotices } from '@/runtime/hooks/useNotices'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { QuestionDialog } from '@/runtime/modals/QuestionDialog'
import type { DiscoveryTableRow } from '@/unit/layout/layoutRow'
import { isSuctionCountLocked } from '@/unit/layout/packs'
import { changeSuctionGroupCount, suctionGroupsLeft } from '@/unit/layout/suctionGroups'
import { SelectCell } from '../cells/SelectCell'
import { useLayoutRows } from '../useLayoutRows'

/** More groups are added at once; fewer only after a warning, since their cases are freed. */
export function SuctionCountCell({ pack }: { pack: DiscoveryTableRow }) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const { rows, limits, edit } = useLayoutRows()
  const [lowerCount, setLowerCount] = useState<number>()

  // The inner rows are the latest ones, handed in by edit, and they hide the rows of this render.
  // Two quick edits therefore build on each other.
  const setCount = (count: number) =>
    edit((rows) => changeSuctionGroupCount(pack, count, rows, limits, t))

  function choose(count: number) {
    const present = pack.num_sg
    if (count - present > suctionGroupsLeft(rows, limits)) {
      showError('t3676', { title: 't17', testId: 'compressorFlow-maxSuctionGroup-notification' })
    }
    if (count === present) return
    // At least one group stays when the number is lowered. With 3 groups, a choice of 2 parks 2,
    // while 1 and 0 both park 1. With 1 group, a choice of 0 parks nothing and only brings up the
    // notice.
    if (count > present) setCount(count)
    else if (present > 1) setLowerCount(Math.max(1, count))
    else {
      const testId = 'compressor-atleastOneSuction-notification'
      showError('t3363', { title: 't17', seconds: 3, testId })
    }
  }

  // The entries start at 0, so with max_sg at 4 they run from 0 to 4.
  return (
    <>
      <SelectCell
        label={t('t519')}
        entries={Array.from({ length: pack.max_sg + 1 }, (_, count) => String(count))}
        value={String(pack.num_sg)}
        disabled={isSuctionCountLocked(pack)}
        onChange={choose}
      />
      {lowerCount !== undefined && (
        <SuctionGroupWarningDialog
          isOpen
          warningMessage={t('t3362')}
          handleOnSgLessCountOkClick={() => setCount(lowerCount)}
          onClose={() => setLowerCount(undefined)}
        />
      )}
    </>
  )
}

interface SuctionGroupWarningDialogProps extends ModalProps {
  warningMessage: string
  handleOnSgLessCountOkClick: () => void
}

function SuctionGroupWarningDialog(props: SuctionGroupWarningDialogProps) {
  const { isOpen, onClose, warningMessage, handleOnSgLessCountOkClick } = props
  const { t } = useTranslation()

  // Closing is what clears lowerCount and unmounts the dialog, so it has to follow the change
  // here. Closing without confirming leaves the rows as they are.
  function lower() {
    handleOnSgLessCountOkClick()
    onClose()
  }

  return (
    <QuestionDialog
      {...{ isOpen, onClose }}
      title={t('t3124')}
      showCloseButton={false}
      onConfirm={lower}
    >
      <Div testId="suction-group-warning">{warningMessage}</Div>
    </QuestionDialog>
  )
}
