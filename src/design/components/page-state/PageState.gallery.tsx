import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { ContentEmpty } from './ContentEmpty'
import { DelayedSpinner } from './DelayedSpinner'
import { EmptyPage } from './EmptyPage'
import { ErrorBoundary } from './ErrorBoundary'
import { SpinnerOverlay } from './Overlay'
import { PageStateContainer } from './PageStateContainer'
import { SectionDivider } from './SectionDivider'
import { SkeletonLoader, SkeletonRepeat } from './Skeleton'
import { TitledEmptyState } from './TitledEmptyState'

const Frame = styled(Div).attrs(({ theme }) => ({
  position: 'relative',
  flex: '1 1 260px',
  height: 140,
  border: `1px solid ${theme.palette.divider}`,
}))``

export function PageStates() {
  const [state, setState] = useState('isError')
  return (
    <>
      {['isBusy', 'isError', 'isReady'].map((name) => (
        <Button
          key={name}
          small
          variant="tertiary"
          active={name === state}
          onClick={() => setState(name)}
        >
          {name}
        </Button>
      ))}
      <Frame height={300}>
        <PageStateContainer {...{ [state]: true }} px={3}>
          The content of the page.
        </PageStateContainer>
      </Frame>
    </>
  )
}

export function Loading() {
  return (
    <div className="gallery-row">
      <Frame>
        <SkeletonLoader width="50%" height={28} m={3} />
        <SkeletonRepeat times={3} height={14} mx={3} mb={2} />
      </Frame>
      <Frame>
        Covered content
        <SpinnerOverlay transparent label="Reading the unit" />
      </Frame>
      <Frame display="flex" alignItems="center" justifyContent="center">
        <DelayedSpinner delay={500} />
      </Frame>
    </div>
  )
}

export function Empty() {
  return (
    <div className="gallery-row">
      <Frame>
        <ContentEmpty title="No alarms" message="Nothing needs attention." />
      </Frame>
      <Frame>
        <TitledEmptyState title="No devices" />
      </Frame>
      <Frame>
        <TitledEmptyState title="No devices" size="small" />
      </Frame>
    </div>
  )
}

export function WholePageEmpty() {
  const [file, setFile] = useState<File>()
  return (
    <Frame height={540}>
      <EmptyPage
        glyph={ICON.GRAPH}
        title="History"
        description={file ? `Chosen: ${file.name}` : 'Choose data points or import a file.'}
        showImportButton
        handleBrowse={setFile}
      />
    </Frame>
  )
}

export function CaughtFailure() {
  return (
    <Frame height={300}>
      <ErrorBoundary>
        <Fragile />
      </ErrorBoundary>
    </Frame>
  )
}

export function Divider() {
  return <SectionDivider />
}

function Fragile() {
  const [isBroken, setBroken] = useState(false)
  if (isBroken) throw new Error('Broken on purpose')
  return (
    <Button variant="secondary" m={3} onClick={() => setBroken(true)}>
      Fail while drawing
    </Button>
  )
}
