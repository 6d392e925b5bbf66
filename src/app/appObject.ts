/** What the app does at launch, on coming to the front and on going to the back. Its listeners end with the calling scope. */
export function runAppObject() {}
