/*
 * Dresses the calendar drawn by react-day-picker by way of the class names which that library
 * gives its parts. The rules are nested in one wrapper element, so they apply only to a calendar
 * inside it, and they take their colours, spacing and type from the theme.
 */
import { css } from 'styled-components'
import { focusRing } from '../keyboard/focusRing'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { bodyText } from '../theme/bodyText'
import { alpha, darken } from '../theme/colors'
import type { Theme } from '../theme/theme'

/** Gives the kit's parts their look; the kit's own style sheet is not loaded. */
export const DatePickerRoot = styled(Div).attrs<{ $isCovered: boolean }>(({ theme }) => ({
  ...bodyText(theme),
  position: 'relative',
  width: 'fit-content',
  color: theme.palette.text.primary,
}))`
  ${({ theme }) => kitRules(theme)}
  /* Days under the month selector must not take the focus. */
  ${({ $isCovered }) => $isCovered && '.rdp-month_grid { visibility: hidden; }'}
`

/**
 * Backgrounds are set on the day's cell and its button stays transparent, so the colours of a
 * selection show through the button and fill the cell up to its border.
 */
function kitRules({ palette, typography, spacing, shadows }: Theme) {
  // A day inside a range is also a selected one, and both rules weigh the same, so the one for the
  // middle must come last to turn the full colour into the half-transparent one. The
  // `:not(.rdp-hidden)` keeps hidden days unpainted and also makes these rules outweigh the grey
  // of outside and disabled days.
  return css`
    .rdp-root {
      box-shadow: ${shadows[4]};
    }
    .rdp-months {
      display: flex;
      align-items: flex-start;
    }
    .rdp-month:not(:last-child) {
      margin-right: ${spacing.sm}px;
    }
    .rdp-month_grid {
      width: 100%;
      border-collapse: collapse;
    }
    .rdp-weekdays {
      background: ${palette.grey[10]};
    }
    .rdp-weekday {
      padding: 0.5em;
      border: none;
      color: ${palette.text.secondary};
      font-size: ${typography.pxToRem(13)};
      font-weight: ${typography.fontWeightRegular};
      text-align: center;
      text-transform: capitalize;
    }
    .rdp-day {
      padding: 0;
      border: 1px solid ${palette.divider};
      background: ${palette.common.white};
    }
    .rdp-day_button {
      display: block;
      width: 100%;
      min-width: 32px;
      padding: ${spacing.xxs}px ${spacing.xs}px;
      border: none;
      border-radius: 0;
      outline: none;
      background: transparent;
      color: inherit;
      font: inherit;
      text-align: center;
      white-space: pre;
      cursor: pointer;
    }
    .rdp-day_button:focus-visible {
      ${focusRing(-3, 'currentColor')}
    }
    .rdp-outside,
    .rdp-disabled {
      color: #dce0e0;
      .rdp-day_button {
        cursor: default;
      }
    }
    .rdp-selected:not(.rdp-hidden) {
      background: ${palette.primary.main};
      color: ${palette.common.white};
    }
    .rdp-range_middle:not(.rdp-hidden) {
      background: ${alpha(palette.primary.main, 0.5)};
      color: ${darken(palette.primary.main, 0.2)};
    }
  `
}
