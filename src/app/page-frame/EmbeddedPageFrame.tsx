import type { PropsWithChildren } from 'react'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading3, Heading4 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths } from '@/design/foundation/theme/theme'
import { useLanguage } from '@/runtime/messages/useLanguage'
import { isEmbedded, websiteName } from '@/runtime/settings/settings'
import { BrandBackdrop, MakerLogo } from './BrandBackdrop'

/** The frame of the pages that are shown without the main layout. They are always in English. */
export function EmbeddedPageFrame({ children }: PropsWithChildren) {
  useLanguage('en')
  const isNarrow = useScreenSize(breakpointWidths(useTheme())).screenIsAtMost('md')
  const Title = isNarrow ? Heading4 : Heading3
  return (
    <BrandBackdrop as="main" pb={3}>
      {/* The logo's square is mostly empty, and the login button needs the room on a laptop. */}
      <Div my="-32px">
        <MakerLogo size={isNarrow ? 176 : 208} />
      </Div>
      <Title
        as="h1"
        testId="quillary-web-title"
        color="white"
        fontWeight="bold"
        textAlign="center"
        px={3}
        mb={3}
      >
        {isEmbedded ? 'Quillary Web' : websiteName}
      </Title>
      {children}
    </BrandBackdrop>
  )
}
