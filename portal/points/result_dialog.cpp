#include "portal/points/result_dialog.h"

namespace portal {
namespace {

class TaskResultLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QStringList texts READ texts CONSTANT) // title, subtitle, text, detail, left, right
    Q_PROPERTY(bool closes READ closes CONSTANT)
public:
    explicit TaskResultLogic(TaskResult result) : m_result(std::move(result)) {}

    QStringList texts() const
    {
        return {m_result.title, m_result.subtitle, m_result.text, m_result.detail, m_result.left, m_result.right};
    }
    bool closes() const { return m_result.closes; }

private:
    const TaskResult m_result;
};

} // namespace

Task<Choice> showTaskResult(TaskResult result)
{
    ShowOptions options;
    options.kind = PageKind::Dialog;
    options.dismissable = result.closes;
    options.closesByBack = true;
    const auto logic = std::make_shared<TaskResultLogic>(std::move(result));
    const QFuture<QVariant> closed = router().show("points/TaskResultDialog.qml", logic, options)->result();
    const QVariant button = co_await closed;
    co_return Choice(button.toInt());
}

} // namespace portal

#include "result_dialog.moc"
