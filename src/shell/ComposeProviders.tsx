import type { ElementType, PropsWithChildren, ReactNode } from 'react'

export type ProviderEntry = ElementType | [Provider: ElementType, props: object]

/** Nests the children in all providers, the first outermost. */
export function ComposeProviders({
  providers,
  children,
}: PropsWithChildren<{ providers: ProviderEntry[] }>) {
  return providers.reduceRight<ReactNode>(nest, children)
}

function nest(inner: ReactNode, entry: ProviderEntry) {
  const [Provider, props] = Array.isArray(entry) ? entry : [entry]
  return <Provider {...props}>{inner}</Provider>
}
