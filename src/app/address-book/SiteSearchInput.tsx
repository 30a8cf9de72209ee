/*
 * Wraps the shared search field with a translated placeholder that doubles as its accessible name;
 * the caller's props come last, so they override these defaults.
 */
import { useTranslation } from 'react-i18next'
import { SearchInput, type SearchInputProps } from '@/design/components/fields/SearchInput'
import { Div } from '@/design/foundation/styling/primitives'

/** Takes the room that its row leaves. */
export function SiteSearchInput(props: SearchInputProps) {
  const { t } = useTranslation()
  return (
    <Div flex="1 1 auto" minWidth={0} alignSelf="center">
      <SearchInput placeholder={t('t3500')} aria-label={t('t3500')} autoComplete="off" {...props} />
    </Div>
  )
}
