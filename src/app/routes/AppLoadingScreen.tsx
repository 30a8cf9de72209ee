import { useTranslation } from 'react-i18next'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { Heading3, TitleHeading } from '@/design/foundation/text/Headings'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { BrandBackdrop, MakerLogo } from '../page-frame/BrandBackdrop'

export function AppLoadingScreen() {
  const { t } = useTranslation()
  return (
    <BrandBackdrop justifyContent="center" role="status">
      <MakerLogo size={208} />
      <Heading3 as="h1" testId="header" color="white" fontWeight="bold" letterSpacing="1px">
        Quillary Web
      </Heading3>
      <TitleHeading as="p" color="white" my={3}>
        {t('t113')}
      </TitleHeading>
      <Spinner size={SpinnerSize.xSmall} isTransparent />
    </BrandBackdrop>
  )
}
