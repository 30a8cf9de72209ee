/*
 * Lays out the page on which cases are assigned to suction groups: the compressor tree on one
 * side, the available cases on the other. The step calls useCaseAssignment once and gives the
 * result to both sides, so an item selected in the tree is the target of a tick in the table. The
 * search text is kept here because its field sits in the heading while the table does the
 * filtering. A case that already belongs elsewhere is moved only after the dialog at the end has
 * been confirmed.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CheckLine } from '@/design/components/fields/CheckLine'
import { SearchInput } from '@/design/components/fields/SearchInput'
import { Card } from '@/design/foundation/layout/Card'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { LayoutFlowTitle } from '../../window/LayoutFlowTitle'
import { WizardConfirmationModal } from '../../window/WizardConfirmationModal'
import { WarningLine } from '../cells/WarningLine'
import { useRefriglayout } from '../RefrigLayoutProvider'
import { AvailableCasesTable } from './AvailableCasesTable'
import { CompressorControlTree } from './CompressorControlTree'
import { useCaseAssignment } from './useCaseAssignment'

export function SuctionGroupsStep() {
  const { t } = useTranslation()
  const { allowMultiCaseCreation, update } = useRefriglayout()
  // Call this once for both halves. A second call would have its own selection and open items, and
  // the tree and the table would no longer agree.
  const assignment = useCaseAssignment()
  // Set only while a case waits to be moved. Confirming assigns it and closing forgets it; confirm
  // alone does not clear the waiting case, so the dialog needs both handlers.
  const { move } = assignment
  // Filtering hides rows only. Ticks are read from the tree, so a hidden case stays where it is
  // assigned.
  const [searchText, setSearchText] = useState('')

  return (
    <>
      <Div testId="suction-group-flow-container" flex="none">
        <LayoutFlowTitle title={t('t519')} subTitle={t('t3440')} helpText={t('t3441')} />
        <Options>
          <CheckLine
            name="allow-multi-case"
            testId="allow-multi-case-checkbox"
            label={t('t522')}
            checked={allowMultiCaseCreation}
            onChange={(allowMultiCaseCreation) => update({ allowMultiCaseCreation })}
          />
          <WarningLine text={t('t3678')} />
        </Options>
      </Div>
      <Halves testId="suction-group-compressor-cases-container">
        <Half label={t('t518')} testId="refrig-suctionGroupCompressor-tile">
          <CompressorControlTree assignment={assignment} />
        </Half>
        <Half
          label={t('t521')}
          testId="refrig-suctionGroupCases-tile"
          tool={
            <SearchInput
              testId="searchCaseInput"
              aria-label={t('t4791')}
              placeholder={t('t4791')}
              value={searchText}
              onChange={({ target }) => setSearchText(target.value)}
            />
          }
        >
          <AvailableCasesTable {...{ assignment, searchText }} />
        </Half>
      </Halves>
      {move && (
        <WizardConfirmationModal
          isOpen
          isSuctionGroupScreen
          title={t('t3439')}
          text={t('t3435', { toPackGroup: move.toDeviceGroup })}
          subText={t('t3436', { fromPackGroup: move.fromDeviceGroup })}
          handleOnOkClick={move.confirm}
          onClose={move.close}
        />
      )}
    </>
  )
}

interface HalfProps {
  label: string
  tool?: ReactNode
  testId: string
  children: ReactNode
}

/**
 * A titled card that fills its half. The minimum width of 0 lets the grid column become narrower
 * than the table or tree inside, which would otherwise push the other half aside.
 */
function Half({ label, tool, testId, children }: HalfProps) {
  return (
    <Div {...COLUMN} minWidth={0}>
      <Heading>
        <span>{label}</span>
        {tool}
      </Heading>
      <Card testIds={{ content: testId }} styles={{ root: COLUMN, content: { ...COLUMN, p: 0 } }}>
        {children}
      </Card>
    </Div>
  )
}

/**
 * Passed down from the half to the card and its content, so that the free height reaches the tree
 * or table. A level without it would break the chain.
 */
const COLUMN = { display: 'flex', flexDirection: 'column', flex: '1 1 auto' } as const

/**
 * The doubled && makes this rule more specific than a child's own single class, so the margin and
 * flex set here win whatever the order of the styles.
 */
const Options = styled('div')`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  column-gap: ${({ theme }) => theme.spacing.xxlg}px;

  && > * {
    flex: 0 1 auto;
    margin: 0;
  }
`

// One above the other, each keeps a height to work in, and the step scrolls.
const Halves = styled(Div)`
  display: grid;
  flex: 1 0 auto;
  gap: ${({ theme }) => theme.spacing.md}px;
  grid-template-columns: 1fr 1fr;

  @media (max-width: ${({ theme }) => theme.breakpoints[1]}) {
    grid-template-columns: 100%;
    grid-auto-rows: 380px;
  }
`

/**
 * The minimum height keeps both headings level, although only one of them holds a search field, so
 * the two cards start at the same height.
 */
const Heading = styled('div')`
  display: flex;
  align-items: center;
  justify-content: space-between;
  gap: ${({ theme }) => theme.spacing.md}px;
  min-height: 50px;

  & > span {
    color: ${({ theme }) => theme.palette.text.secondary};
    text-transform: uppercase;
  }
  & > div {
    width: 60%;
  }
`
