type Branching<Node, Key extends string> = { readonly [K in Key]?: readonly Node[] | null }

/** Appends every node to `output`, each before its children. */
export function collectTreeNodes<Key extends string, Node extends Branching<Node, Key>>(
  nodes: readonly Node[],
  childKey: Key,
  output: Node[],
): void {
  for (const node of nodes) {
    output.push(node)
    collectTreeNodes(node[childKey] ?? [], childKey, output)
  }
}

export function flattenItems<Node extends Branching<Node, 'items'>>(tree: readonly Node[]): Node[] {
  const nodes: Node[] = []
  collectTreeNodes(tree, 'items', nodes)
  return nodes
}

export function collectTreeIds<Node extends Branching<Node, 'items'> & { id: unknown }>(
  tree: readonly Node[],
): Node['id'][] {
  return flattenItems(tree).map((node) => node.id)
}

export function findTreeItemById<Node extends Branching<Node, 'items'> & { id: unknown }>(
  id: Node['id'] | null | undefined,
  tree: readonly Node[] | null | undefined,
): Node | undefined {
  if (!id || !tree) return undefined
  return flattenItems(tree).find((node) => node.id === id)
}

/** A tree whose nodes, at every depth, have one more field. */
export type WithField<Node, Key extends string, Field extends string, Value> = Omit<Node, Key> & {
  [K in Field]: Value
} & { [K in Key]?: WithField<Node, Key, Field, Value>[] }

/** A copy in which each node's `field` is worked out from its parent's; at the top that is "". */
export function mapTreeWithParent<
  Key extends string,
  Node extends Branching<Node, Key>,
  Field extends string,
  Value,
>(
  tree: readonly Node[],
  childKey: Key,
  field: Field,
  compute: (node: Node, parentValue: NoInfer<Value> | '') => Value,
): WithField<Node, Key, Field, Value>[] {
  const copy = (nodes: readonly Node[], parentValue: Value | ''): object[] =>
    nodes.map((node) => {
      const value = compute(node, parentValue)
      const children = node[childKey]
      return { ...node, [field]: value, ...(children && { [childKey]: copy(children, value) }) }
    })
  return copy(tree, '') as WithField<Node, Key, Field, Value>[]
}
