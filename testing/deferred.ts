/** A promise that the test settles when it chooses. */
export function deferred<Value = void>() {
  let resolve = (_: Value) => {}
  let reject = (_: unknown) => {}
  const promise = new Promise<Value>((...settle) => {
    ;[resolve, reject] = settle
  })
  return { promise, resolve, reject }
}
