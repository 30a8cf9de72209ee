import type { ComponentProps, ElementType, JSX, ReactNode, Ref } from 'react'
import { css, styled as engine, type Interpolation, type RuleSet } from 'styled-components'
import { useTheme } from '../theme/ThemeProvider'
import type { Theme } from '../theme/theme'
import { isAttributeOf } from './attributeFilter'
import { resolveStyleProps } from './resolveStyleProps'
import type { StyleProps, StyleValue } from './styleProps'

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
  const shouldForwardProp = (name: string, target: unknown) =>
    typeof target === 'string' ? isAttributeOf(target, name) : !styleNames.has(name)

  // The rules get a block of their own so that they follow the responsive values' media rules.
  const Drawn: ElementType = engine(kind).withConfig({ shouldForwardProp })<{ $styles: string }>`
    ${({ $styles }) => $styles}
    ${rules.length > 0 && css`& { ${rules} }`}
  `

  function StyledElement(given: AnyProps) {
    const providedTheme = useTheme()
    const theme = (given.theme as Theme | undefined) ?? providedTheme
    let merged: AnyProps = { ...given, theme }
    for (const step of defaults) merged = layOver(step(merged), merged)
    const { testId, elRef, ...props } = merged
    const styles: [string, StyleValue][] = []
    for (const [name, value] of Object.entries(props)) {
      if (!styleNames.has(name)) continue
      styles.push([name, value as StyleValue])
      // `width` and its like are attributes too, but an attribute cannot be responsive.
      if (Array.isArray(value) || value === false) delete props[name]
    }
    if (testId) props['data-testid'] = testId
    if (elRef) props.ref = elRef
    return <Drawn {...props} $styles={resolveStyleProps(styles, theme)} />
  }
  return Object.assign(StyledElement, { recipe })
}

function layOver(defaults: AnyProps, own: AnyProps) {
  const merged = { ...defaults }
  for (const name in own) if (own[name] !== undefined) merged[name] = own[name]
  return merged
}
