/** What topics have registered. A second claim would silently hide the first, so it throws. */
export class Claims<Value> extends Map<string, Value> {
  claim(name: string, value: Value) {
    if (this.has(name)) throw new Error(`Two topics claim "${name}"`)
    this.set(name, value)
  }
}
