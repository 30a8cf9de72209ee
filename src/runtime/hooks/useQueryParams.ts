/*
 * Parses the current query anew at each render, giving a new object.
 */
import { useLocation } from 'react-router'

export function useQueryParams(): URLSearchParams {
  return new URLSearchParams(useLocation().search)
}
