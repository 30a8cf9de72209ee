import { type ComponentType, createContext } from 'react'
import type { ListItemProps } from './ConfigurationListItem'

/** A row may open a table of rows. Those get the row's component from here, not by a circular import. */
export const RowComponentContext = createContext<ComponentType<ListItemProps>>(() => null)
