/*
 * Holds the food group and the search that were chosen for a list, and hands them with their
 * setters to the components below. The choices are stored with the path they were made on, and are
 * dropped as soon as the location shows another path.
 */
import { createContext, type PropsWithChildren, use, useCallback, useMemo, useState } from 'react'
import { useLocation } from 'react-router'
import { toSearchText } from '@/lib/text'
import { SEARCHABLE_TABS } from '@/unit/menus/listSearch'

interface FoodGroup {
  label: string
  /** Sent as `arg1`. */
  index: string
}

/** What the toolbar has chosen for the list below it. */
interface ListChoices {
  foodGroup?: FoodGroup
  /** As `toSearchText` gives it. */
  searchValue: string
  searchMode: boolean
}

interface ConfigurationMenuState extends ListChoices {
  onSetFoodGroup: (foodGroup: FoodGroup) => void
  onSetSearchValue: (text: string) => void
}

const NO_CHOICES: ListChoices = { searchValue: '', searchMode: false }

const ConfigurationMenuContext = createContext<ConfigurationMenuState | null>(null)

/** Every path starts without a search and without a food group. */
export function ConfigurationMenuProvider({ children }: PropsWithChildren) {
  const { pathname } = useLocation()
  const [choices, setChoices] = useState({ ...NO_CHOICES, pathname })
  // Set during the render and not in an effect, so React renders again before the children see
  // choices of the former path. The new state holds the new path, which ends the repetition.
  if (choices.pathname !== pathname) setChoices({ ...NO_CHOICES, pathname })

  const onSetFoodGroup = useCallback((foodGroup: FoodGroup) => {
    // The same index gives back the held state, so React has nothing to update; a new label alone
    // is not taken over.
    setChoices((held) =>
      held.foodGroup?.index === foodGroup.index ? held : { ...held, foodGroup },
    )
  }, [])

  const onSetSearchValue = useCallback((text: string) => {
    const searchValue = toSearchText(text)
    // On a searchable tab an empty text only ends the search mode and leaves the last
    // `searchValue` standing. Elsewhere it is stored as '' with the mode on. The path comes from
    // the held state, so the callback needs no dependency.
    setChoices((held) =>
      !searchValue && SEARCHABLE_TABS.some((tab) => held.pathname.endsWith(`/${tab}`))
        ? { ...held, searchMode: false }
        : { ...held, searchValue, searchMode: true },
    )
  }, [])

  const { foodGroup, searchValue, searchMode } = choices
  const state = useMemo(
    () => ({ foodGroup, searchValue, searchMode, onSetFoodGroup, onSetSearchValue }),
    [foodGroup, searchValue, searchMode, onSetFoodGroup, onSetSearchValue],
  )
  return <ConfigurationMenuContext value={state}>{children}</ConfigurationMenuContext>
}

export function useConfigurationMenu() {
  const state = use(ConfigurationMenuContext)
  if (!state)
    throw new Error('useConfigurationMenu must be used within a ConfigurationMenuProvider')
  return state
}
