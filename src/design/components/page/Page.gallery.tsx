import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { CommandBar } from '../../foundation/buttons/CommandBar'
import { MenuItem } from '../../foundation/layout/MenuItem'
import { useIsExtraSmall } from '../../foundation/layout/useScreenSize'
import { Div } from '../../foundation/styling/primitives'
import { DropdownPanel, DropdownPanelLabel } from './DropdownPanel'
import { ColumnPageContainer, PageContainer } from './PageContainer'
import { PopoverList } from './PopoverList'
import { Pane, SplitPane } from './SplitPane'

export function PagesInPanes() {
  return (
    <Div height={180} border="1px solid #d8d8d9">
      <SplitPane>
        <Pane testId="pane" width={140} borderRight="1px solid #d8d8d9">
          <ColumnPageContainer testId="column">
            <Div p={2} flex={1}>
              A fixed pane
            </Div>
            <Div p={2}>and its foot</Div>
          </ColumnPageContainer>
        </Pane>
        <Div position="relative" flex={1} minWidth={0}>
          <CommandBar
            items={[{ text: 'Command' }]}
            styles={{ root: { position: 'absolute', width: '100%' } }}
          />
          <PageContainer testId="page" hasMenu px={3}>
            {Array.from({ length: 12 }, (_, line) => (
              <p key={line}>Line {line + 1} scrolls under the bar.</p>
            ))}
          </PageContainer>
        </Div>
      </SplitPane>
    </Div>
  )
}

export function Panel() {
  const [isOpen, setOpen] = useState(false)
  const isMobile = useIsExtraSmall()
  return (
    <Div position="relative" maxWidth={420}>
      <Button block variant="tertiary-outlined" height={50} onClick={() => setOpen(!isOpen)}>
        Period
      </Button>
      {isOpen && (
        <DropdownPanel testId="panel" isMobile={isMobile}>
          <DropdownPanelLabel>Quick choice</DropdownPanelLabel>
          <Button small variant="primary" onClick={() => setOpen(false)}>
            Last week
          </Button>
        </DropdownPanel>
      )}
    </Div>
  )
}

export function Popover() {
  const [isVisible, setVisible] = useState(true)
  return (
    <>
      <Button small variant="secondary" onClick={() => setVisible(!isVisible)}>
        Export
      </Button>
      <PopoverList isVisible={isVisible} width={200}>
        <MenuItem onClick={() => setVisible(false)}>As CSV</MenuItem>
        <MenuItem onClick={() => setVisible(false)}>As PDF</MenuItem>
      </PopoverList>
    </>
  )
}
