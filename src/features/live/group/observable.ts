import { shallowReactive } from 'vue'

/** A screen follows the fields of such an object. Only the fields: a list in one is replaced, never changed in place. */
export class Observable {
  constructor() {
    return shallowReactive(this)
  }
}
