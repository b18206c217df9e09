import { Command } from './Command';
import { type Definition, isTranslationDefinition } from './Definition';
import { SyncAction } from './SyncAction';
import { SyncCommand } from './SyncCommand';
import { TranslationSyncCommand } from './variants';

/** A table's definition, a command, or the class of a command that the run's container builds. */
export type CatalogItem = Definition | Command | (new () => Command);

/** An action that is nothing but an ordered list of work. */
export abstract class CatalogSyncAction extends SyncAction {
  protected abstract catalog(): readonly CatalogItem[];

  protected getCommands(_signal: AbortSignal): Command[] | Promise<Command[]> {
    return this.catalog().map((item) => this.toCommand(item));
  }

  protected toCommand(item: CatalogItem): Command {
    if (item instanceof Command) return item;
    if (typeof item === 'function') return this.container.build(item);
    const TableCommand = isTranslationDefinition(item) ? TranslationSyncCommand : SyncCommand;
    return new TableCommand(this.container, item);
  }
}
