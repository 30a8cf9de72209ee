import {
  type ComponentProps,
  createElement,
  type ElementType,
  type JSX,
  type ReactNode,
  type Ref,
} from 'react'
import {
  createGlobalStyle,
  css,
  styled as engine,
  type Interpolation,
  keyframes,
  type RuleSet,
} from 'styled-components'
import { useTheme } from '../theme/ThemeProvider'
import type { Theme } from '../theme/theme'
import { isAttributeOf } from './attributeFilter'
import type { GivenStyles } from './resolveStyleProps'
import { styleClass } from './styleClass'
import type { StyleProps, StyleValue } from './styleProps'

// All that the other rooms may take of the engine as it is.
export { createGlobalStyle, css, keyframes }

type Kind = keyof JSX.IntrinsicElements

export type ElementProps<Drawn extends Kind, StyleName extends string> = StyleProps<StyleName> &
  Omit<ComponentProps<Drawn>, StyleName> & {
    /** Draws another kind of element, or a component such as a router link, with the same look. */
    as?: ElementType
    testId?: string
    elRef?: ComponentProps<Drawn> extends { ref?: infer Reference } ? Reference : Ref<Element>
    theme?: Theme
  }

export interface SystemElement<Props> {
  <As extends ElementType>(
    props: { as: As } & Omit<Props, 'as'> & Omit<ComponentProps<As>, keyof Props>,
  ): ReactNode
  (props: Props): ReactNode
  displayName?: string
  recipe: Recipe
}

type Themed<Props> = Props & { theme: Theme }
type AnyProps = Record<string, unknown>

interface Recipe {
  kind: Kind
  styleNames: ReadonlySet<string>
  /** The outermost element's step first. */
  defaults: ((props: AnyProps) => AnyProps)[]
  rules: RuleSet<object>
}

type RulesStep<Props> = <Own extends object = object>(
  strings: TemplateStringsArray,
  ...values: NoInfer<Interpolation<Themed<Props & Own>>>[]
) => SystemElement<Props & Own>

interface Builder<Props> extends RulesStep<Props> {
  attrs<Own extends object = object>(
    defaults: NoInfer<(props: Themed<Props & Own>) => Partial<Props & Own>>,
  ): RulesStep<Props & Own>
}

/**
 * Makes an element from a base, with default properties (`attrs`) and style rules. Unlike with the
 * engine's own builder, the caller's properties win over the defaults and `as` keeps the style
 * properties working. A property named `$something` reaches only the defaults and the rules.
 */
export function styled<Props>(base: { (props: Props): ReactNode; recipe: Recipe }): Builder<Props>
export function styled<Drawn extends Kind>(base: Drawn): Builder<ElementProps<Drawn, never>>
export function styled(base: Kind | { recipe: Recipe }): unknown {
  const recipe = typeof base === 'string' ? bareRecipe(base, []) : base.recipe
  const withRules =
    (defaults: Recipe['defaults']) =>
    (strings: TemplateStringsArray, ...values: Interpolation<object>[]) =>
      buildElement({
        ...recipe,
        defaults: [...defaults, ...recipe.defaults],
        rules: [...recipe.rules, ...css(strings, ...values)],
      })
  return Object.assign(withRules([]), {
    attrs: (step: Recipe['defaults'][number]) => withRules([step]),
  })
}

/** An element that draws one `kind` and takes the named style properties. */
export function createSystemElement<Drawn extends Kind, StyleName extends string = never>(
  kind: Drawn,
  styleNames: readonly StyleName[] = [],
  displayName?: string,
) {
  const element = Object.assign(buildElement(bareRecipe(kind, styleNames)), { displayName })
  return element as SystemElement<ElementProps<Drawn, StyleName>>
}

function bareRecipe(kind: Kind, styleNames: readonly string[]): Recipe {
  return { kind, styleNames: new Set(styleNames), defaults: [], rules: [] }
}

function buildElement(recipe: Recipe) {
  const { kind, styleNames, defaults, rules } = recipe
  const isPassedOn = (name: string, target: unknown) =>
    !OWN_NAMES.has(name) &&
    (typeof target === 'string'
      ? isAttributeOf(target, name)
      : !styleNames.has(name) && !name.startsWith('$'))

  // Most elements have no rules, and are drawn without the engine.
  const WithRules =
    rules.length > 0 && engine(kind).withConfig({ shouldForwardProp: isPassedOn })`${rules}`

  function StyledElement(given: AnyProps) {
    const providedTheme = useTheme()
    const theme = (given.theme as Theme | undefined) ?? providedTheme
    let merged: AnyProps = { ...given, theme }
    for (const step of defaults) merged = layOver(step(merged), merged)

    const target = (merged.as as ElementType | undefined) ?? kind
    const styles: GivenStyles = []
    const props: AnyProps = {}
    for (const name in merged) {
      const value = merged[name]
      if (styleNames.has(name)) {
        if (value === undefined || value === false) continue
        styles.push([name, value as StyleValue])
        // `width` and its like are attributes too, but an attribute cannot be responsive.
        if (Array.isArray(value)) continue
      }
      // The rules may read any property; the engine filters them afterwards.
      if (WithRules || isPassedOn(name, target)) props[name] = value
    }
    if (merged.testId) props['data-testid'] = merged.testId
    if (merged.elRef) props.ref = merged.elRef
    if (styles.length > 0) {
      const look = styleClass(styles, theme)
      props.className = merged.className ? `${look} ${merged.className}` : look
    }
    return createElement(WithRules || target, props)
  }
  return Object.assign(StyledElement, { recipe })
}

const OWN_NAMES = new Set(['as', 'theme', 'testId', 'elRef'])

function layOver(defaults: AnyProps, own: AnyProps) {
  const merged = { ...defaults }
  for (const name in own) if (own[name] !== undefined) merged[name] = own[name]
  return merged
}
